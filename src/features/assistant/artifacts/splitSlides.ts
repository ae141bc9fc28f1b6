/** The slides of a presentation that is written as Markdown: a heading of the first two levels begins one. */
export function splitSlides(text: string): string[] {
  const slides: string[][] = [[]];
  let inFence = false;
  for (const line of text.split('\n')) {
    if (/^\s*(```|~~~)/.test(line)) inFence = !inFence;
    const hasText = slides.at(-1)!.some((each) => each.trim());
    if (!inFence && /^##?\s/.test(line) && hasText) slides.push([]);
    slides.at(-1)!.push(line);
  }
  return slides.map((lines) => lines.join('\n').trim()).filter(Boolean);
}
