/** Waits until the browser is about to draw the next frame. A page in the background draws none. */
export const nextFrame = (): Promise<number> => new Promise(requestAnimationFrame);
