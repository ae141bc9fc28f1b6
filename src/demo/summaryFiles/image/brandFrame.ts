/*
 * Builds a header and a footer from plain DOM elements and places them around the copied summary
 * in its sheet. Pictures are awaited while the parts are built, so their loading has ended when
 * the sheet is measured and drawn.
 */
import { posterLinkTarget } from '#features/sharing/poster/posterLinkTarget.ts';
import { getPublicSiteOrigin } from '#hosts/facts.ts';
import { t } from '#i18n/texts.ts';
import { drawBrandedQrCode } from '#ui/image/drawQrCode.ts';
import { pictureReady } from './copiedPictures.ts';
import type { SummaryCopy } from './summaryCopy.ts';

/**
 * Strings are appended as text nodes, so characters such as `<` in a translation are not read as
 * HTML.
 */
function box(className: string, ...contents: (Node | string)[]): HTMLElement {
  const element = document.createElement('div');
  element.className = className;
  element.append(...contents);
  return element;
}

/**
 * `pictureReady` ignores load failures, so a missing picture still gives an element of the given
 * size.
 */
async function picture(src: string, size: number, alt = ''): Promise<HTMLImageElement> {
  const image = Object.assign(new Image(size, size), { src, alt, className: 'rounded-md' });
  await pictureReady(image);
  return image;
}

const appIcon = (size: number) => picture('/favicon.svg', size);

const header = async () =>
  box(
    'flex items-center gap-4 border-b border-line px-8 py-6',
    await appIcon(48),
    box(
      '',
      box('text-2xl font-bold', t('detail.imageBrandTitle')),
      box('text-sm text-muted', t('detail.imageBrandTagline')),
    ),
  );

async function footer() {
  const target = posterLinkTarget(`${getPublicSiteOrigin()}/`);
  // The code is drawn at 416 but shown at 104, which is 416 / 104 = 4 times finer and leaves
  // detail for enlarged exports. The app icon covers its centre: 30 pixels on a white square of
  // 34, so 2 pixels stay white on each side.
  const code = await drawBrandedQrCode(target, 416);
  return box(
    'm-8 mt-0 flex items-center justify-between gap-6 rounded-xl border border-line bg-panel p-6',
    box(
      'grid min-w-0 gap-1',
      box('text-sm font-semibold', t('detail.imageBrandCredit')),
      box('text-xs text-muted', t('detail.imageBrandServices')),
      box('mt-2 text-xs text-accent', t('detail.imageBrandScan')),
      box('break-all text-xs text-muted', new URL(target).host),
    ),
    box(
      'relative shrink-0',
      await picture(code, 104, t('detail.imageBrandScan')),
      box(
        'absolute inset-0 m-auto grid size-[34px] place-items-center rounded-sm bg-white',
        await appIcon(30),
      ),
    ),
  );
}

/** Adds a header and a footer with the application's name and a QR code that leads to its website. */
export async function addBrand({ copy, sheet }: SummaryCopy): Promise<void> {
  // Both parts are complete before the sheet changes, so a failure can't leave it with only one of
  // them.
  const [above, below] = await Promise.all([header(), footer()]);
  const background = 'var(--vl-page-background, rgb(var(--vl-bg)))';
  sheet.style.background = `${background} top / 100% 900px no-repeat`;
  // `copySummary` gave the copy its own background, which would hide that of the sheet.
  copy.style.setProperty('background', 'transparent', 'important');
  sheet.prepend(above);
  sheet.append(below);
}
