import { type DigestRequest, digestBlob } from './blobDigest.ts';

/** Answers with the digest, or with what keeps the blob from being read. */
self.onmessage = async ({ data }: MessageEvent<DigestRequest>) => {
  const answer = await digestBlob(data).then(
    (digest) => ({ digest }),
    (failure: unknown) => ({ failure }),
  );
  self.postMessage(answer);
};
