export const fontOf = (size: number, weight: 'normal' | 'bold' = 'normal'): string =>
  `${weight} ${size}px Arial, "Microsoft YaHei", sans-serif`;

/** Cuts a text into lines that fit the width, wherever a line is full. */
export function wrapText(
  context: CanvasRenderingContext2D,
  text: string,
  width: number,
  font: string,
): string[] {
  context.font = font;
  return text.split('\n').flatMap((paragraph) => {
    const lines = [''];
    for (const character of paragraph) {
      const line = lines.at(-1)!;
      if (line && context.measureText(line + character).width > width) lines.push(character);
      else lines[lines.length - 1] = line + character;
    }
    return lines;
  });
}
