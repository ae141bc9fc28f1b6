import { clamp } from '#base/clamp.ts';
import { persistedWidth } from '#ui/geometry/persistedWidth.ts';

/** Smallest and largest width of the chat beside the record page, in pixels. */
export const HOME_CHAT_WIDTH_BOUNDS = { min: 320, max: 640 };
/** Smallest width of the record page beside the chat, in pixels. */
export const HOME_CONTENT_MIN_WIDTH = 600;

export const { read: readHomeChatWidth, write: writeHomeChatWidth } = persistedWidth(
  'vorlane.ui2.home_chat_width',
);

export const homeChatMaxWidth = (homeWidth: number): number =>
  clamp(homeWidth - HOME_CONTENT_MIN_WIDTH, HOME_CHAT_WIDTH_BOUNDS.min, HOME_CHAT_WIDTH_BOUNDS.max);

/** Returns the width that the user has chosen, or about a third of the page by default. */
export function homeChatWidth(homeWidth: number, storedWidth?: number): number {
  const requestedWidth = storedWidth ?? clamp(0.32 * homeWidth, 340, 420);
  return Math.round(clamp(requestedWidth, HOME_CHAT_WIDTH_BOUNDS.min, homeChatMaxWidth(homeWidth)));
}
