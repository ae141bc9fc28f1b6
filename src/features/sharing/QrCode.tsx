import { cn } from '#ui/base/cn.ts';
import { BrandMark } from '#ui/brand/BrandMark.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { drawBrandedQrCode, drawThemedQrCode } from '#ui/image/drawQrCode.ts';

interface QrCodeProps {
  /** What a camera reads, as a rule an address. */
  value: string;
  /** In pixels. */
  size?: number;
  /** How many pixels of the picture stand for one of the page. Drawn again in another size, a code is blurred. */
  pixelRatio?: number;
  alt: string;
  /** Black on white around the brand's mark; otherwise in the colours of the theme. */
  branded?: boolean;
  className?: string;
}

export function QrCode({
  value,
  size = 176,
  pixelRatio = 2,
  alt,
  branded = true,
  className,
}: QrCodeProps) {
  const drawCode = branded ? drawBrandedQrCode : drawThemedQrCode;
  // The placeholder stays where it cannot be drawn.
  const { value: image } = useLoaded(`${branded}/${size}/${value}`, () =>
    drawCode(value, pixelRatio * size),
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
