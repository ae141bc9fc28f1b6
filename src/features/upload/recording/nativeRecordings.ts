import '#base/unbuilt.ts';

/** Takes over what the mobile shell's own recorder left behind. */
export async function recoverNativeRecordings(_userId: number): Promise<void> {}
