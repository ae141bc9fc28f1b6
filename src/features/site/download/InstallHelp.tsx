/*
 * Renders the given install guides as a grid of titled, numbered steps, in the order of `guides`,
 * so the caller decides which system comes first.
 */
import { useTranslation } from '#texts/texts.ts';
import { PageSection } from '#ui/page/PageSection.tsx';
import type { InstallGuide } from './installGuides.ts';

export function InstallHelp({ guides }: { guides: readonly InstallGuide[] }) {
  const { t } = useTranslation();
  // `current || undefined` turns false into undefined, and React then omits `data-current`.
  // Passing false would render `data-current="false"`, which a selector for the bare attribute
  // still matches.
  return (
    <PageSection title={t('download.install.title')} labelledBy="download-install-help">
      <div className="grid gap-x-10 gap-y-6 sm:grid-cols-2">
        {guides.map(({ key, titleKey, introKey, stepKeys, current }) => (
          <div key={key} data-current={current || undefined}>
            <h3 className="font-semibold">{t(titleKey)}</h3>
            {introKey && <p className="text-muted">{t(introKey)}</p>}
            <ol className="mt-1.5 grid list-decimal gap-1.5 pl-[1.4em] marker:text-faint">
              {stepKeys.map((stepKey) => (
                <li key={stepKey}>{t(stepKey)}</li>
              ))}
            </ol>
          </div>
        ))}
      </div>
    </PageSection>
  );
}
