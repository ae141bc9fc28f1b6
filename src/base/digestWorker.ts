import { type DigestRequest, digestBlob } from './blobDigest.ts';

/** Answers with the digest, or with the error if the blob can't be read. */
self.onmessage = async ({ data }: MessageEvent<DigestRequest>) => {
  const answer = await digestBlob(data).then(
    (digest) => ({ digest }),
    (failure: unknown) => ({ failure }),
  );
  self.postMessage(answer);
};
