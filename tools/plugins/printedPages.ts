import { extractText, getDocumentProxy } from 'unpdf';
import type { BrowserCommand } from 'vitest/node';

export interface PrintedPage {
  /** The width in points, like the height. */
  width: number;
  height: number;
  text: string;
}

/** Prints HTML as the browser would, and returns the printed pages. */
export const printedPages: BrowserCommand<[html: string]> = async ({ context }, html) => {
  const page = await context.newPage();
  try {
    await page.setContent(html);
    const file = await page.pdf({ preferCSSPageSize: true, printBackground: true });
    const pdf = await getDocumentProxy(new Uint8Array(file));
    const { text } = await extractText(pdf);
    return await Promise.all(
      text.map(async (words, index): Promise<PrintedPage> => {
        const { width, height } = (await pdf.getPage(index + 1)).getViewport({ scale: 1 });
        return { width, height, text: words };
      }),
    );
  } finally {
    await page.close();
  }
};
