import { cn } from '#ui/base/cn.ts';
import { BrandMark } from '#ui/brand/BrandMark.tsx';
import { rgbTokenToHex } from '#ui/palette/tokens.ts';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { useLoaded } from '#ui/status/useLoaded.ts';

interface QrCodeProps {
  /** What a camera reads, as a rule an address. */
  value: string;
  /** In pixels. */
  size?: number;
  alt: string;
  /** Black on white around the brand's mark; otherwise in the colours of the theme. */
  branded?: boolean;
  className?: string;
}

/** Twice as wide as it shows, for sharp screens and posters. */
async function drawCode(value: string, size: number, branded: boolean): Promise<string> {
  const { toDataURL } = await import('qrcode');
  const width = 2 * size;
  if (!branded) {
    const color = { dark: rgbTokenToHex('--vl-ink'), light: rgbTokenToHex('--vl-panel') };
    return toDataURL(value, { width, margin: 2, errorCorrectionLevel: 'M', color });
  }
  // The mark covers some of the code, which the highest level makes up for.
  const color = { dark: '#000000', light: '#ffffff' };
  return toDataURL(value, { width, margin: 4, errorCorrectionLevel: 'H', color });
}

export function QrCode({ value, size = 176, alt, branded = true, className }: QrCodeProps) {
  // The placeholder stays where the code cannot be drawn.
  const { value: image } = useLoaded(`${branded}/${size}/${value}`, () =>
    drawCode(value, size, branded),
  );
  return (
    <div
      // An image export waits until nothing is marked like this.
      data-export-pending={image ? undefined : ''}
      className={cn('relative shrink-0', className)}
      style={{ width: size, height: size }}
    >
      {image ? (
        // A border would squeeze the code, which blurs it.
        <img
          src={image}
          alt={alt}
          className="size-full rounded-[10px] bg-white outline -outline-offset-1 outline-line"
        />
      ) : (
        <Skeleton className="size-full rounded-[10px]" />
      )}
      {image && branded && (
        <span
          aria-hidden
          className="pointer-events-none absolute inset-0 m-auto grid place-items-center rounded-sm bg-white"
          style={{ width: 0.22 * size, height: 0.22 * size }}
        >
          <BrandMark size={0.28 * size} className="shrink-0" />
        </span>
      )}
    </div>
  );
}
