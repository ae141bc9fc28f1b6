import '#unbuilt.ts';
import { createSessionStore } from '#transport/http/sessionStore.ts';

/** What the operators of the service tell its users. */
export const useAnnouncementStore = createSessionStore(
  () => ({ unreadCount: 0 }),
  () => ({}),
);

/** Looks for new announcements until it is stopped. */
export const startAnnouncementPolling = (): (() => void) => () => undefined;
