/** Browsers limit the bytes that are sent after the page has closed. This leaves some room for other requests. */
const mostAfterwards = 60_000;

/** Whether a body is small enough to be sent with `keepalive`. */
export const canOutlivePage = (body: unknown): boolean =>
  new Blob([JSON.stringify(body)]).size < mostAfterwards;
