import type { Page } from 'playwright';

interface PictureFormat {
  /** In pixels. */
  width: number;
  height: number;
  type: string;
  /** From 0 to 1, where the type knows it. */
  quality?: number;
}

/** Lets a browser paint a drawing as a picture file. */
export async function paintPicture(page: Page, svg: string, format: PictureFormat) {
  const bytes = await page.evaluate(
    async ([source, { width, height, type, quality }]) => {
      const image = new Image(width, height);
      image.src = `data:image/svg+xml,${encodeURIComponent(source)}`;
      await image.decode();
      const canvas = new OffscreenCanvas(width, height);
      canvas.getContext('2d')!.drawImage(image, 0, 0, width, height);
      const file = await canvas.convertToBlob({ type, quality });
      return [...new Uint8Array(await file.arrayBuffer())];
    },
    [svg, format] as const,
  );
  return Buffer.from(bytes);
}
