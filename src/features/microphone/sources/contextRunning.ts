import { buildConfig } from '#base/buildConfig.ts';
import { isDesktopHost } from '#hosts/facts.ts';

/** Native shells let the page run on while nobody sees it. */
const mayRun = (): boolean =>
  document.visibilityState === 'visible' || buildConfig.target === 'shell' || isDesktopHost();

/** Lets a context run again that the browser or the system has stopped, until the signal ends the capture. */
export function keepContextRunning(
  context: AudioContext,
  signal: AbortSignal,
  onRefused: () => void = () => undefined,
): void {
  const resume = () => {
    if (context.state !== 'running' && context.state !== 'closed' && mayRun())
      context.resume().catch(onRefused);
  };
  context.addEventListener('statechange', resume, { signal });
  for (const event of ['visibilitychange', 'pointerdown', 'keydown'])
    document.addEventListener(event, resume, { signal });
  for (const event of ['focus', 'pageshow']) window.addEventListener(event, resume, { signal });
  resume();
}
