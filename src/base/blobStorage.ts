/** A blob as it lies in a database that takes none. */
interface StoredBytes {
  bytes: ArrayBuffer;
  type: string;
}

/** WebKit keeps no blobs in private windows, and says so when the first one is to be stored. */
let takesBlobs = true;

/** Stores a blob, or its bytes where the browser wants those: then `store` is called again. */
export async function storeBlob<Result>(
  blob: Blob | undefined,
  store: (stored?: Blob) => Promise<Result>,
): Promise<Result> {
  const storeBytes = async () => {
    const stored: StoredBytes = { bytes: await blob!.arrayBuffer(), type: blob!.type };
    return store(stored as unknown as Blob);
  };
  if (blob && !takesBlobs) return storeBytes();
  try {
    return await store(blob);
  } catch (failure) {
    if (!blob || (failure as Error).name === 'QuotaExceededError') throw failure;
    const result = await storeBytes();
    takesBlobs = false;
    return result;
  }
}

/** A record as it was before its blob was stored. */
export function withBlob<Item extends { blob?: Blob }>(item: Item): Item {
  if (!item.blob || item.blob instanceof Blob) return item;
  const { bytes, type } = item.blob as StoredBytes;
  return { ...item, blob: new Blob([bytes], { type }) };
}
