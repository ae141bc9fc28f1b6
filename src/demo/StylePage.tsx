/*
 * Loads the style guide as one text and uses it three times: for the document, for the table of
 * contents and for the copy button. The copy button and the contents read `guide.value` directly
 * and are left out while it is empty, whereas `LoadedView` wraps the document and gets a
 * placeholder. The link to the raw guide doesn't depend on loading, so it is there from the start.
 */
import { Link } from 'react-router';
import { ThemeMenu } from '#features/skins/themes/ThemeMenu.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';
import { BrandLockup } from '#ui/brand/BrandLockup.tsx';
import { FileTextIcon } from '#ui/icons/icons.ts';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { CopyButton } from './style/CopyButton.tsx';
import { headingsOf } from './style/headings.ts';
import { StyleDocument } from './style/StyleDocument.tsx';
import { readStyleGuide, styleGuideAddress } from './style/styleGuide.ts';

/** Shows the style guide of the interface. The visitor can switch the theme. */
export default function StylePage() {
  const { t } = useTranslation();
  // The same address serves the loader and the raw link in the header, so both refer to one guide.
  const guide = useLoaded(styleGuideAddress, readStyleGuide);
  // An empty list hides the whole navigation. The entries link to `#id`, so the ids from
  // `headingsOf` must equal those on the headings that `StyleDocument` renders, or the links lead
  // nowhere.
  const headings = guide.value ? headingsOf(guide.value) : [];

  // On large screens the contents stick 5rem from the top, below the sticky header. Their height
  // is limited to the screen height less 6rem, which leaves 1rem free at the bottom, and a longer
  // list scrolls by itself. A change to the offset needs a matching change to the limit.
  return (
    <div className="min-h-dvh">
      <header className="sticky top-0 z-10 flex flex-wrap items-center gap-1 border-b border-line bg-bg px-(--vl-ui2-gutter) py-2.5 sm:px-(--vl-ui2-page)">
        <Link to={appRoutes.home} className="vl-reach mr-auto flex rounded-sm" aria-label="Vorlane">
          <BrandLockup />
        </Link>
        {guide.value && (
          <CopyButton text={guide.value} label={t('ui2.style.copyAll')} className="max-sm:px-2" />
        )}
        <Button asChild variant="ghost" size="sm" className="max-sm:px-2">
          <a href={styleGuideAddress} target="_blank" rel="noreferrer">
            <FileTextIcon size={14} />
            {t('ui2.style.raw')}
          </a>
        </Button>
        <ThemeMenu iconOnly />
      </header>
      <div className="mx-auto flex max-w-6xl flex-col gap-8 px-(--vl-ui2-gutter) py-8 sm:px-(--vl-ui2-page) lg:flex-row lg:gap-14">
        {headings.length > 0 && (
          <nav
            aria-label={t('ui2.style.toc')}
            className="shrink-0 max-lg:-mx-2 lg:sticky lg:top-20 lg:max-h-[calc(100dvh-6rem)] lg:w-52 lg:self-start lg:overflow-y-auto"
          >
            <h2 className="mb-2 px-2 text-xs font-medium text-faint">{t('ui2.style.toc')}</h2>
            <ol className="flex flex-wrap lg:block">
              {headings.map(({ id, label }, index) => (
                <li key={index}>
                  <a
                    href={`#${id}`}
                    className="block rounded-sm px-2 py-1.5 text-muted pointer-coarse:py-3 transition-colors hover:bg-surface hover:text-ink focus-visible:-outline-offset-2"
                  >
                    {label}
                  </a>
                </li>
              ))}
            </ol>
          </nav>
        )}
        <main className="min-w-0 flex-1">
          <LoadedView loaded={guide} placeholder={<Skeleton variant="rows" rows={3} />}>
            {(text) => <StyleDocument text={text} />}
          </LoadedView>
        </main>
      </div>
    </div>
  );
}
