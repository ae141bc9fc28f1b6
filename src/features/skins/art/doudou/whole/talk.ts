/*
 * Loads the animation data and the player together, then starts the player on a canvas inside the
 * container. Loading is asynchronous while the returned stop function is available at once, so the
 * two share a flag and the handles that need cleaning up.
 */
import type { AnimationItem } from 'lottie-web';
import { observeVisibility } from '#ui/environment/observeVisibility.ts';
import { loadMascotTalkingAnimation } from './talkingAnimation.ts';

interface Listener {
  ready: () => void;
  failed: (failure: Error) => void;
}

/**
 * Plays the animation of the talking cat in an element, and pauses it while the element is out of view. Returns a
 * function that removes the animation.
 */
export function playTalkingAnimation(
  container: HTMLElement,
  { ready, failed }: Listener,
): () => void {
  let isStopped = false;
  let animation: AnimationItem | undefined;
  let stopListening: (() => void) | undefined;
  let stopFollowing: (() => void) | undefined;

  async function start(): Promise<void> {
    const [animationData, { default: player }] = await Promise.all([
      loadMascotTalkingAnimation(),
      import('lottie-web/build/player/lottie_light_canvas'),
    ]);
    // Stopping can't cancel the loading, so a late result is dropped here. Otherwise a player
    // would appear in a container that has already been cleared.
    if (isStopped) return;
    animation = player.loadAnimation({
      container,
      renderer: 'canvas',
      loop: true,
      autoplay: false,
      animationData,
      rendererSettings: {
        clearCanvas: true,
        preserveAspectRatio: 'xMidYMid meet',
        progressiveLoad: false,
      },
    });
    const talk = () => {
      // With autoplay off, playback depends on this callback alone.
      stopFollowing = observeVisibility(container, (isSeen) => {
        if (isSeen) animation!.play();
        else animation!.pause();
      });
      ready();
    };
    // If the animation has already loaded, the event may be over, and waiting for it would leave
    // ready uncalled.
    if (animation.isLoaded) talk();
    else {
      stopListening = animation.addEventListener('DOMLoaded', () => {
        stopListening!();
        talk();
      });
    }
  }

  start().catch((failure: unknown) => {
    // A failure after the stop is not reported, since the caller no longer waits for it.
    if (isStopped) return;
    failed(failure instanceof Error ? failure : new Error('Mascot animation failed to load'));
  });
  // The optional calls cover a stop at any stage, such as before the player exists.
  return () => {
    isStopped = true;
    stopListening?.();
    stopFollowing?.();
    animation?.destroy();
    container.replaceChildren();
  };
}
