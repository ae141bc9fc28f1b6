/*
 * Shows the current page's title, if it has one, above a translated hint.
 */
import { useCurrentPage } from '#routing/pages.ts';
import { useTranslation } from '#texts/texts.ts';
import { useSurroundings } from './surroundings.ts';

/** Stands where a page will be, and says so. */
export function NotBuiltPage() {
  const { t } = useTranslation();
  const title = useCurrentPage()?.title;
  // A document should have only one visible `main`, so inside a frame this is a plain `div`.
  const Element = useSurroundings().framed ? 'div' : 'main';
  return (
    <Element className="mx-auto flex w-full max-w-2xl flex-col gap-2 px-6 py-12">
      <h1 className="text-2xl font-semibold text-ink">{title && t(title)}</h1>
      <p className="text-muted">{t('notBuilt.hint')}</p>
    </Element>
  );
}
