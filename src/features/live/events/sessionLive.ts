interface SessionDetail {
  session: { live: boolean };
  broadcast?: { live: boolean } | null;
}

/**
 * Whether the session is being broadcast. The state of the broadcast is preferred, because the state of the session may
 * be out of date.
 */
export const isConferenceSessionLive = (detail?: SessionDetail): boolean =>
  (detail?.broadcast ?? detail?.session)?.live ?? false;
