import type { QRCodeToDataURLOptions } from 'qrcode';
import { rgbTokenToHex } from '#ui/palette/tokens.ts';

async function draw(value: string, options: QRCodeToDataURLOptions): Promise<string> {
  const { toDataURL } = await import('qrcode');
  return toDataURL(value, options);
}

/** Black on white. The brand's mark may cover some of it, which the highest level makes up for. */
export const drawBrandedQrCode = (value: string, width: number): Promise<string> =>
  draw(value, {
    width,
    margin: 4,
    errorCorrectionLevel: 'H',
    color: { dark: '#000000', light: '#ffffff' },
  });

/** In the colours of the theme. */
export const drawThemedQrCode = (value: string, width: number): Promise<string> =>
  draw(value, {
    width,
    margin: 2,
    errorCorrectionLevel: 'M',
    color: { dark: rgbTokenToHex('--vl-ink'), light: rgbTokenToHex('--vl-panel') },
  });
