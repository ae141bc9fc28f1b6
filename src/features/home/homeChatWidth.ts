import { storedText } from '#base/stored.ts';

/** What the chat beside the recording home may measure, in pixels. */
export const HOME_CHAT_WIDTH_BOUNDS = { min: 320, max: 640 };
/** What is left to the home itself. */
export const HOME_CONTENT_MIN_WIDTH = 600;

const stored = storedText('vorlane.ui2.home_chat_width');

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

export function readHomeChatWidth(): number | undefined {
  const width = Number(stored.read()?.trim() || Number.NaN);
  return Number.isFinite(width) && width > 0 ? width : undefined;
}

/** Without a width, the next reader gets the usual one again. */
export function writeHomeChatWidth(width?: number): void {
  if (width === undefined) stored.remove();
  else stored.write(String(width));
}
