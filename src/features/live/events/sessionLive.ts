interface SessionDetail {
  session: { live: boolean };
  broadcast?: { live: boolean } | null;
}

/**
 * Whether the session is being broadcast. The state of the broadcast is preferred, because that of the session may be
 * late.
 */
export const isConferenceSessionLive = (detail?: SessionDetail): boolean =>
  (detail?.broadcast ?? detail?.session)?.live ?? false;
