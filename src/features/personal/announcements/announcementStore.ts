import '#base/unbuilt.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';

/** What the operators of the service tell its users. */
export const useAnnouncementStore = createSessionStore(
  () => ({ unreadCount: 0 }),
  () => ({}),
);

/** Looks for new announcements until it is stopped. */
export const startAnnouncementPolling = (): (() => void) => () => undefined;
