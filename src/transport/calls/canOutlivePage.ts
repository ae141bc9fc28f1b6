/** The most bytes that a browser still sends for a page that has gone, with some room for others. */
const mostAfterwards = 60_000;

/** Whether a body may be sent with `keepalive`. */
export const canOutlivePage = (body: unknown): boolean =>
  new Blob([JSON.stringify(body)]).size < mostAfterwards;
