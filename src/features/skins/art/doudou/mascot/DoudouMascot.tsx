import { cn } from '#ui/base/cn.ts';
import { resolveMascotSize, type MascotSize } from './size.ts';
import './mascot.css';

const picture = '/skins/doudou/mascot/dou';

interface DoudouMascotProps {
  size?: MascotSize;
  alt?: string;
  /** Plays an animation in which the cat breathes. */
  animated?: boolean;
  /** Hides the cat from screen readers. */
  decorative?: boolean;
  /** Loads the image at once, instead of when the cat comes near the visible area. */
  eager?: boolean;
  className?: string;
  /** Fills the available width, up to `size`. */
  fluid?: boolean;
}

/** Shows the orange cat of this skin. */
export function DoudouMascot({
  size = 'md',
  alt = 'Vorlane 橘猫',
  animated = false,
  decorative = false,
  eager = false,
  className,
  fluid = false,
}: DoudouMascotProps) {
  const pixels = resolveMascotSize(size);
  return (
    <span
      className={cn('vl-mascot', animated && 'vl-mascot--animated', className)}
      style={fluid ? { width: '100%', maxWidth: pixels } : { width: pixels, height: pixels }}
      aria-hidden={decorative || undefined}
    >
      <picture>
        <source srcSet={`${picture}.webp`} type="image/webp" />
        <img
          src={`${picture}.png`}
          alt={decorative ? '' : alt}
          width={pixels}
          height={pixels}
          loading={eager ? 'eager' : 'lazy'}
          decoding="async"
          draggable={false}
        />
      </picture>
    </span>
  );
}
