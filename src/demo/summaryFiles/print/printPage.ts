import { picturesReady } from '../image/copiedPictures.ts';

/** Some print dialogs never tell that they were closed. */
const longestPrint = 60_000;

/** In millimetres, on every side. */
export const pageMargin = 18;

interface PrintedPage {
  /** The name that the dialog proposes for the file. */
  title: string;
  /** In pixels. */
  width: number;
  styles: string;
  fill: (page: Document) => void | Promise<void>;
  /** Called once the page is gone. */
  onRemoved?: () => void;
}

function hiddenFrame(width: number): HTMLIFrameElement {
  const frame = document.createElement('iframe');
  frame.ariaHidden = 'true';
  frame.style.cssText = `position:fixed;right:0;bottom:0;width:${width}px;height:1px;border:0;opacity:0;pointer-events:none`;
  // An empty page of its own that has loaded: browsers replace the one that a frame begins with.
  frame.srcdoc = '<!doctype html>';
  return frame;
}

/** Fills a hidden page and opens the browser's print dialog on it, where the user saves it as PDF. */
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
    setTimeout(remove, longestPrint);
  } catch (failure) {
    remove();
    throw failure;
  }
}
