/*
 * Writes new path data straight into the rendered SVG on animation frames, without rendering
 * through React. A loop runs only while both the drawing and the document are visible. `frame`
 * holds the pending request and is undefined during a pause, which keeps a second loop from
 * starting.
 */
import { observeVisibility } from '../environment/observeVisibility.ts';
import { cubeFrame } from './cubeFrame.ts';

/**
 * Animates the cube while it is visible, starting at the time `phase`. Returns a function that stops the animation and
 * draws the cube at `phase` again.
 */
export function moveCube(drawing: SVGSVGElement, phase: number): () => void {
  let frame: number | undefined;
  let visible = false;
  let previousTime = 0;
  let elapsed = phase;
  let painted = -1;

  // Children and layers are matched by index, so the SVG must contain its paths in the order of
  // `cubeFrame`.
  function paint(seconds: number) {
    cubeFrame(seconds).forEach(({ data }, layer) =>
      drawing.children[layer]!.setAttribute('d', data),
    );
  }

  function move(time: number) {
    frame = requestAnimationFrame(move);
    // A frame's timestamp can be earlier than the `performance.now()` taken at the start, so
    // negative steps count as zero. Long steps are cut: a stall of 2 seconds moves the cube by 0.1
    // seconds.
    elapsed += Math.min(Math.max(time - previousTime, 0) / 1000, 0.1);
    previousTime = time;
    // Skipped frames still add to `elapsed`, so painting less often does not slow the rotation.
    if (elapsed - painted < 1 / 30) return;
    painted = elapsed;
    paint(elapsed);
  }

  function startOrPause() {
    const moves = visible && !document.hidden;
    if (moves && frame === undefined) {
      previousTime = performance.now();
      frame = requestAnimationFrame(move);
    }
    if (!moves && frame !== undefined) {
      cancelAnimationFrame(frame);
      frame = undefined;
    }
  }

  const stopFollowing = observeVisibility(drawing, (isSeen) => {
    visible = isSeen;
    startOrPause();
  });
  document.addEventListener('visibilitychange', startOrPause);

  return () => {
    stopFollowing();
    document.removeEventListener('visibilitychange', startOrPause);
    if (frame !== undefined) cancelAnimationFrame(frame);
    paint(phase);
  };
}
