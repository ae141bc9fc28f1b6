interface Span {
  top: number;
  bottom: number;
}

export interface Box extends Span {
  left: number;
  right: number;
}

interface View {
  width: number;
  height: number;
}

/** Height of the header above the page, which is larger on phones. */
const headerHeight = ({ width }: View) => (width <= 1023 ? 110 : 58);
const gap = 12;

/** Returns the part of a panel that the user can read. A floating video may cover the rest. */
export function readingBand(panel: Box, view: View, video?: Box): Span {
  const top = Math.max(panel.top, headerHeight(view));
  const bottom = Math.min(panel.bottom, view.height - gap);
  const isCovered =
    video &&
    video.left < panel.right &&
    video.right > panel.left &&
    video.top < bottom &&
    video.bottom > top;
  if (!isCovered) return { top, bottom };
  return video.top - top >= bottom - video.bottom
    ? { top, bottom: Math.min(bottom, video.top - gap) }
    : { top: Math.max(top, video.bottom + gap), bottom };
}
