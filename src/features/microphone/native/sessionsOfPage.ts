/**
 * The ids of the phone's recordings that this page makes, or whose sound it has. They must not be recovered, because
 * their sound would be uploaded twice.
 */
export const sessionsOfPage = new Set<string>();
