import { clamp } from '#base/clamp.ts';
import { persistedWidth } from '#ui/geometry/persistedWidth.ts';

/** What the chat beside the recording home may measure, in pixels. */
export const HOME_CHAT_WIDTH_BOUNDS = { min: 320, max: 640 };
/** What is left to the home itself. */
export const HOME_CONTENT_MIN_WIDTH = 600;

export const { read: readHomeChatWidth, write: writeHomeChatWidth } = persistedWidth(
  'vorlane.ui2.home_chat_width',
);

export const homeChatMaxWidth = (homeWidth: number): number =>
  clamp(homeWidth - HOME_CONTENT_MIN_WIDTH, HOME_CHAT_WIDTH_BOUNDS.min, HOME_CHAT_WIDTH_BOUNDS.max);

/** As wide as the user has drawn it, else about a third, as far as there is room. */
export function homeChatWidth(homeWidth: number, storedWidth?: number): number {
  const wanted = storedWidth ?? clamp(0.32 * homeWidth, 340, 420);
  return Math.round(clamp(wanted, HOME_CHAT_WIDTH_BOUNDS.min, homeChatMaxWidth(homeWidth)));
}
