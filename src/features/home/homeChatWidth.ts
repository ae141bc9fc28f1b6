import { drawnWidth } from '#ui/geometry/drawnWidth.ts';

/** What the chat beside the recording home may measure, in pixels. */
export const HOME_CHAT_WIDTH_BOUNDS = { min: 320, max: 640 };
/** What is left to the home itself. */
export const HOME_CONTENT_MIN_WIDTH = 600;

export const { read: readHomeChatWidth, write: writeHomeChatWidth } = drawnWidth(
  'vorlane.ui2.home_chat_width',
);

const within = (value: number, min: number, max: number) => Math.min(Math.max(value, min), max);

export const homeChatMaxWidth = (homeWidth: number): number =>
  within(
    homeWidth - HOME_CONTENT_MIN_WIDTH,
    HOME_CHAT_WIDTH_BOUNDS.min,
    HOME_CHAT_WIDTH_BOUNDS.max,
  );

/** As wide as the user has drawn it, else about a third, as far as there is room. */
export function homeChatWidth(homeWidth: number, storedWidth?: number): number {
  const wanted = storedWidth ?? within(0.32 * homeWidth, 340, 420);
  return Math.round(within(wanted, HOME_CHAT_WIDTH_BOUNDS.min, homeChatMaxWidth(homeWidth)));
}
