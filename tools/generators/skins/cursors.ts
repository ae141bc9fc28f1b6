const frame = (content: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 28 28" width="28" height="28">
    <g stroke-width="2" stroke-linecap="round" stroke-linejoin="round">${content}</g>
  </svg>`;

interface Colors {
  arrow: string;
  hand: string;
  line: string;
}

/** Returns the arrow and the hand of a skin, each with a decoration of its own. */
export const cursors = ({ arrow, hand, line }: Colors, onArrow = '', onHand = '') => ({
  cursor: frame(
    `<path d="M3 2 22 10.5l-8 3.2L10.5 22Z" fill="${arrow}" stroke="${line}"/>${onArrow}`,
  ),
  pointer: frame(
    `<path d="M10 2a2.3 2.3 0 0 1 2.3 2.3v7l8.2 2.1a3 3 0 0 1 2.2 3.4l-1 5.8A3.4 3.4 0 0 1 18.3 25.5h-6.6a4 4 0 0 1-3.2-1.6L3.7 17.3a2 2 0 0 1 2.8-2.7l1.2.9V4.3A2.3 2.3 0 0 1 10 2Z" fill="${hand}" stroke="${line}"/>${onHand}`,
  ),
});

/** An arrow and a hand with straight edges only. */
export const blockCursors = {
  cursor: frame(
    `<path d="M3 2 20 11l-8 2-3 8Z" fill="#0044cc" stroke="#181818" stroke-linejoin="miter"/><path d="M18 18h6v6h-6Z" fill="#ffd700" stroke="#181818" stroke-linejoin="miter"/>`,
  ),
  pointer: frame(
    `<path d="M7.5 2h5v9h10v14h-15v-6h-4v-6h4Z" fill="#fff" stroke="#181818" stroke-linejoin="miter"/><path d="M8.5 20h13v4h-13Z" fill="#c70b12"/>`,
  ),
};
