export interface Style {
  /** The SVG filters that the rules use. */
  definitions?: string;
  /** CSS rules for the classes `line`, `sky`, `rim` and `figure`. Without rules, the drawing has plain ink lines. */
  rules?: string;
}

const filter = (id: string, ...steps: string[]): string =>
  `<filter id="${id}" x="-5%" y="-5%" width="110%" height="110%" color-interpolation-filters="sRGB">${steps.join('')}</filter>`;

/** Makes lines look drawn by hand: moves each point by up to half of `reach`. */
const trembling = (fineness: number, reach: number): string =>
  `<feTurbulence type="fractalNoise" baseFrequency="${fineness}" numOctaves="2" seed="3" result="hand"/>
<feDisplacementMap in="SourceGraphic" in2="hand" scale="${reach}" xChannelSelector="R" yChannelSelector="G" result="drawn"/>`;

/** Creates grey noise. A high frequency makes the noise fine, and two frequencies make streaks. */
const noise = (frequency: string, depth: number, light = 0.5): string =>
  `<feTurbulence type="fractalNoise" baseFrequency="${frequency}" numOctaves="3" seed="8"/>
<feColorMatrix values="${`${depth} 0 0 0 ${light - depth / 2} `.repeat(3)}0 0 0 0 1" result="noise"/>`;

/** Blends the last noise into the drawing. */
const mixed = (mode: 'soft-light' | 'screen' | 'multiply'): string =>
  `<feBlend mode="${mode}" in="noise" in2="drawn" result="drawn"/>`;

/** Changes the saturation and the brightness. A gamma below 1 lightens all but the darkest colours. */
const toned = (saturation: number, gamma: number): string =>
  `<feColorMatrix in="drawn" type="saturate" values="${saturation}"/>
<feComponentTransfer result="drawn">${['R', 'G', 'B'].map((channel) => `<feFunc${channel} type="gamma" exponent="${gamma}"/>`).join('')}</feComponentTransfer>`;

/** Limits filter steps to the drawn area, because noise would fill the whole picture. */
const kept = (...steps: string[]): string =>
  `<feOffset in="drawn" result="shape"/>${steps.join('')}<feComposite in="drawn" in2="shape" operator="in"/>`;

/** Imitates coloured pencils, whose strokes have one direction and leave gaps on rough paper. */
const pencils = (strokes: number, hollows: number): string =>
  kept(
    noise('0.02 0.35', strokes),
    mixed('soft-light'),
    noise('0.7', hollows * 3, hollows - 0.35),
    mixed('screen'),
  );

/** Sets the width of the lines, which is 9 by default. */
const thin = (width: number): string =>
  `.line{stroke-width:${width}px}.limb{fill:none;stroke-width:calc(var(--width) - ${9 - width}px)}`;

/**
 * Gives each line the colour of the shape that it surrounds, mixed with a dark colour. `share` is the percentage of the
 * shape's colour.
 */
const lines = (width: number, share: number, dark: string): string => {
  const color = `color-mix(in oklab,currentcolor ${share}%,${dark})`;
  return `.line{fill:${color};stroke:${color}}${thin(width)}`;
};

/** Applies a filter whose streaks have this angle. */
const slanted = (filterId: string, angle: number): string =>
  `.sky,.figure{filter:url(#${filterId});transform:rotate(${angle}deg)}.sky>g,.figure>g{transform:rotate(${-angle}deg)}`;

/** The styles in which each persona is drawn. */
export const styles: Record<string, Style> = {
  atlas: {
    definitions: filter(
      'wash',
      trembling(0.02, 7),
      kept(
        toned(1, 0.72),
        noise('0.012', 1.5),
        mixed('soft-light'),
        noise('0.5', 0.3, 0.9),
        mixed('multiply'),
      ),
    ),
    rules: `.sky,.rim{display:none}${thin(7)}.figure{filter:url(#wash)}`,
  },
  'cute-ink': {},
  'cute-pencil': {
    definitions: filter('pencil', trembling(0.05, 5), pencils(1, 0.2)),
    rules: `${lines(7, 45, '#4a2a20')}${slanted('pencil', -52)}`,
  },
  'cute-soft': {
    definitions: filter(
      'fluff',
      trembling(0.1, 6),
      '<feGaussianBlur in="drawn" stdDeviation="1.3" result="drawn"/>',
      toned(1.1, 0.86),
    ),
    rules: `${lines(5, 72, '#a0525a')}.sky,.figure{filter:url(#fluff)}`,
  },
  pencil: {
    definitions: filter('book', trembling(0.04, 9), toned(0.72, 0.95), pencils(1.7, 0.4)),
    rules: `${lines(6, 20, '#4b3a33')}${slanted('book', -38)}`,
  },
  gouache: {
    definitions: filter(
      'paint',
      trembling(0.03, 12),
      toned(0.7, 1.15),
      kept(noise('0.01 0.07', 0.9), mixed('soft-light')),
    ),
    rules: `${lines(4, 74, '#2a2430')}${slanted('paint', -18)}`,
  },
};
