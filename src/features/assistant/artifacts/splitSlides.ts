/** Splits a presentation that is written in Markdown into slides. Each heading of level 1 or 2 begins a slide. */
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
