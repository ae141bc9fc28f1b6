/*
 * Stacks the ordinary mascot and a stage for the animation, and shows one of them through opacity.
 * While the assistant speaks, an effect runs the animation in the stage, and the mascot stays
 * visible until the animation reports that it is ready. A failure or the end of speech brings the
 * mascot back.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { cn } from '#ui/base/cn.ts';
import { useReducedMotion } from '#ui/environment/reducedMotion.ts';
import { DoudouMascot } from '../mascot/DoudouMascot.tsx';
import { resolveMascotSize, type MascotSize } from '../mascot/size.ts';
import { playTalkingAnimation } from './talk.ts';

interface DoudouTalkingAvatarProps {
  /** Whether the assistant is speaking. */
  playing?: boolean;
  /**
   * A number below 32 is raised to 32.
   */
  size?: MascotSize;
  alt?: string;
  /** Plays an animation in which the cat breathes while the assistant is silent. */
  animated?: boolean;
  eager?: boolean;
  className?: string;
  onReady?: () => void;
  onError?: (failure: Error) => void;
}

/** Shows the assistant as the orange cat, whose mouth moves while the assistant speaks. */
export function DoudouTalkingAvatar({
  playing = false,
  size = 'md',
  alt = 'Vorlane 橘猫正在说话',
  animated = true,
  eager = false,
  className,
  onReady,
  onError,
}: DoudouTalkingAvatarProps) {
  const pixels = resolveMascotSize(size);
  // The hook stands before playing because && would otherwise skip it while the cat is silent, and
  // React needs the same hooks on every render.
  const talks = !useReducedMotion() && playing;
  const stage = useRef<HTMLSpanElement>(null);
  const [isReady, setReady] = useState(false);
  // As effect events, these handlers call the latest callbacks without being dependencies.
  // Otherwise a parent that passes a new function on each render would restart the animation.
  const ready = useEffectEvent(() => {
    setReady(true);
    onReady?.();
  });
  const failed = useEffectEvent((failure: Error) => {
    setReady(false);
    onError?.(failure);
  });

  useEffect(() => {
    if (!talks) return;
    const stop = playTalkingAnimation(stage.current!, {
      ready: () => ready(),
      failed: (why) => failed(why),
    });
    // Without the reset, the next start would show an empty stage while the animation is still
    // loading.
    return () => {
      stop();
      setReady(false);
    };
  }, [talks]);

  return (
    <span
      className={cn('vl-mascot', className)}
      style={{ width: pixels, height: pixels }}
      role="img"
      aria-label={alt}
    >
      <span className="vl-mascot__layer" style={{ opacity: isReady ? 0 : 1 }}>
        <DoudouMascot size={size} decorative eager={eager} animated={animated && !talks} />
      </span>
      <span
        ref={stage}
        className="vl-mascot__layer"
        style={{ opacity: isReady ? 1 : 0 }}
        aria-hidden
      />
    </span>
  );
}
