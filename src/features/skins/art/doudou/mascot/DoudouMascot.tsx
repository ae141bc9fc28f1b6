import { cn } from '#ui/base/cn.ts';
import { resolveMascotSize, type MascotSize } from './size.ts';
import './mascot.css';

const picture = '/skins/doudou/mascot/dou';

interface DoudouMascotProps {
  size?: MascotSize;
  alt?: string;
  /** Lets the cat breathe. */
  animated?: boolean;
  /** For a mascot that says nothing to whoever can't see it. */
  decorative?: boolean;
  /** Loads the picture at once, not when it comes near the screen. */
  eager?: boolean;
  className?: string;
  /** Takes the width that there is, up to the size. */
  fluid?: boolean;
}

/** The orange cat. */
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
