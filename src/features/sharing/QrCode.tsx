import { cn } from '#ui/base/cn.ts';
import { BrandMark } from '#ui/brand/BrandMark.tsx';
import { drawBrandedQrCode, drawThemedQrCode } from '#ui/image/drawQrCode.ts';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { useLoaded } from '#ui/status/useLoaded.ts';

interface QrCodeProps {
  /** Text in the code, usually an address. */
  value: string;
  /** Width and height in CSS pixels. */
  size?: number;
  /** Image pixels per CSS pixel. For an exported poster, use the ratio of the export: scaling would blur the code. */
  pixelRatio?: number;
  alt: string;
  /** Whether to draw the code in black and white with the logo. Otherwise, the code has the colours of the theme. */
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
  // If the code can't be drawn, for example because the text is too long, the placeholder stays.
  const { value: image } = useLoaded(`${branded}/${size}/${value}`, () =>
    drawCode(value, pixelRatio * size),
  );
  return (
    <div
      // The export of a poster waits until no element has this attribute.
      data-export-pending={image ? undefined : ''}
      className={cn('relative shrink-0', className)}
      style={{ width: size, height: size }}
    >
      {image ? (
        // An outline, because a border would make the image smaller, and scaling blurs the code.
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
