/*
 * Builds upload URLs with ObjectStoreSigner and compares them with literal text. A stepped clock
 * set to a fixed second makes the signed period, and with it the signature, come out the same at
 * each run. The first test pins the complete URL, the second only the scheme, host and start of
 * the path for differently written domains.
 */
#include "object_store_signer.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;

TEST(ObjectStoreSigner, SignsThePlainPathAndSendsItEncoded) {
  // The signed period starts here; 30 minutes add 1800, so it ends at 1700001800. The URL carries
  // both numbers twice, joined by a semicolon that is encoded as %3B.
  SteppedClock clock(QDateTime::fromSecsSinceEpoch(1'700'000'000));
  const UploadCredentials credentials{.secretId = "id",
                                      .secretKey = "secretExample",
                                      .bucket = "b",
                                      .region = "r",
                                      .domain = "http://files.example:8080/"};
  const ObjectStoreSigner signer(credentials, "store.example", clock);
  const struct {
    // With or without a leading slash, a key ends up behind exactly one. A bare # would turn the
    // rest of the URL into a fragment.
    QString key;
    QByteArray path, signature;
  } cases[] = {
      {"/feedback/zip/1700000000000_logs_archive.zip",
       "/feedback/zip/1700000000000_logs_archive.zip", "c747b623fcb80157e4536d2ab414b2066c4f73fb"},
      {"feedback/image/1700000000000_my #1 100%.png",
       "/feedback/image/1700000000000_my%20%231%20100%25.png",
       "37f0da2ab01b6b4a984e779ba1ed03570a5bf2d7"}};
  for (const auto& c : cases) {
    const QUrl url = signer.signedPutUrl(c.key, 30min, {{"x-cos-security-token", "tok+/= 1"}});
    EXPECT_EQ(url.toEncoded(),
              "https://files.example" + c.path +
                  "?x-cos-security-token=tok%2B%2F%3D%201&q-sign-algorithm=sha1&q-ak=id"
                  "&q-sign-time=1700000000%3B1700001800&q-key-time=1700000000%3B1700001800"
                  "&q-header-list=&q-url-param-list=x-cos-security-token&q-signature=" +
                  c.signature);
  }
}

TEST(ObjectStoreSigner, SpeaksHttpOnlyToThisComputer) {
  SteppedClock clock;
  const struct {
    QString domain;
    QByteArray start;
  } cases[] = {{"", "https://b.r.store.example/k?"},
               {"files.example", "https://files.example/k?"},
               {" http://files.example/ ", "https://files.example/k?"},
               {"http://127.0.0.1:8080/", "http://127.0.0.1:8080/k?"},
               {"127.0.0.1", "https://127.0.0.1/k?"}};
  for (const auto& c : cases) {
    const UploadCredentials credentials{.bucket = "b", .region = "r", .domain = c.domain};
    const QByteArray url = ObjectStoreSigner(credentials, "store.example", clock)
                               .signedPutUrl("k", 1min, {})
                               .toEncoded();
    EXPECT_TRUE(url.startsWith(c.start)) << url.constData();
  }
}
