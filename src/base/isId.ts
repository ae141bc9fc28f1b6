/** Whether a value can be the id that the service gave to something. */
export const isId = (value: unknown): value is number =>
  Number.isSafeInteger(value) && Number(value) > 0;
