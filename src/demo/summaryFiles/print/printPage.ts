import { picturesReady } from '../image/copiedPictures.ts';

/**
 * The hidden page is removed after this time at the latest, because some browsers never report that the print dialog
 * was closed.
 */
const longestPrintMs = 60_000;

/** The margin on each side of the page, in millimetres. */
export const pageMargin = 18;

interface PrintedPage {
  /** The file name that the print dialog suggests. */
  title: string;
  /** The width of the content in pixels. */
  width: number;
  styles: string;
  fill: (page: Document) => void | Promise<void>;
  /** Called after the hidden page has been removed. */
  onRemoved?: () => void;
}

function hiddenFrame(width: number): HTMLIFrameElement {
  const frame = document.createElement('iframe');
  frame.ariaHidden = 'true';
  frame.style.cssText = `position:fixed;right:0;bottom:0;width:${width}px;height:1px;border:0;opacity:0;pointer-events:none`;
  // Load an empty document first. Otherwise, the browser would replace the printed content with its own empty document.
  frame.srcdoc = '<!doctype html>';
  return frame;
}

/** Fills a hidden page and opens the browser's print dialog for it. There, the user can save the page as PDF. */
export async function printPage({
  title,
  width,
  styles,
  fill,
  onRemoved,
}: PrintedPage): Promise<void> {
  const frame = hiddenFrame(width);
  const remove = () => {
    if (!frame.isConnected) return;
    frame.remove();
    onRemoved?.();
  };
  const loaded = new Promise((resolve) => frame.addEventListener('load', resolve, { once: true }));
  document.body.append(frame);
  try {
    await loaded;
    const { contentDocument: page, contentWindow: view } = frame;
    if (!page || !view) throw new Error('PDF document is unavailable');
    page.title = title;
    page.head.append(Object.assign(page.createElement('style'), { textContent: styles }));
    await fill(page);
    await Promise.all([page.fonts.ready, picturesReady(page.body)]);
    view.addEventListener('afterprint', remove, { once: true });
    view.focus();
    view.print();
    setTimeout(remove, longestPrintMs);
  } catch (failure) {
    remove();
    throw failure;
  }
}
