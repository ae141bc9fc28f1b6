/**
 * Converts an id to a bigint; undefined stays undefined, and 0 becomes 0n.
 */
export const optionalId = (id?: number): bigint | undefined =>
  id === undefined ? undefined : BigInt(id);
