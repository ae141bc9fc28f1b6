/** Refuses the change of a goal, a person, a tie or an appointment that has changed since the caller read it. */
export const staleCode = 'PROFILE_RESOURCE_ETAG_MISMATCH';
