import type { TextKey } from '#texts/keys.ts';
import { useTranslation } from '#texts/texts.ts';

/** Stands where a page will be, and says so. */
export function NotBuiltPage({ titleKey }: { titleKey: TextKey }) {
  const { t } = useTranslation();
  return (
    <div className="mx-auto flex w-full max-w-2xl flex-col gap-2 px-6 py-12">
      <h1 className="text-2xl font-semibold text-ink">{t(titleKey)}</h1>
      <p className="text-muted">{t('notBuilt.hint')}</p>
    </div>
  );
}
