import type { QRCodeToDataURLOptions } from 'qrcode';
import { rgbTokenToHex } from '#ui/palette/tokens.ts';

async function draw(value: string, options: QRCodeToDataURLOptions): Promise<string> {
  const { toDataURL } = await import('qrcode');
  return toDataURL(value, options);
}

/**
 * Returns a black and white QR code as a data URL. With the highest error correction, the code stays readable when the
 * logo covers a part of it.
 */
export const drawBrandedQrCode = (value: string, width: number): Promise<string> =>
  draw(value, {
    width,
    margin: 4,
    errorCorrectionLevel: 'H',
    color: { dark: '#000000', light: '#ffffff' },
  });

/** Returns a QR code in the colours of the theme as a data URL. */
export const drawThemedQrCode = (value: string, width: number): Promise<string> =>
  draw(value, {
    width,
    margin: 2,
    errorCorrectionLevel: 'M',
    color: { dark: rgbTokenToHex('--vl-ink'), light: rgbTokenToHex('--vl-panel') },
  });
