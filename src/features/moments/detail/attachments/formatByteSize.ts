import { byteUnit } from '#i18n/formatBytes.ts';
import { formatDecimal } from '#i18n/formatDecimal.ts';

/** Returns a size such as "1023 B", "2 KB" or "1.5 MB", or an empty text if the size is unknown. */
export function formatByteSize(bytes: number): string {
  if (!Number.isFinite(bytes) || bytes <= 0) return '';
  if (bytes < 1024) return `${bytes} ${byteUnit()}`;
  if (bytes < 1024 ** 2) return `${Math.ceil(bytes / 1024)} ${byteUnit('K')}`;
  return `${formatDecimal(bytes / 1024 ** 2, 1)} ${byteUnit('M')}`;
}
