interface SessionDetail {
  session: { live: boolean };
  broadcast?: { live: boolean } | null;
}

/** Whether somebody broadcasts the session now. A broadcast that has ended is told at once, its session may lag behind. */
export const isConferenceSessionLive = (detail?: SessionDetail): boolean =>
  (detail?.broadcast ?? detail?.session)?.live ?? false;
