/*
 * Puts the content next to the list of sections, with the recording section marked as current,
 * below a header with a breadcrumb and a back button.
 */
import type { ReactNode } from 'react';
import { useNavigate } from 'react-router';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { BackButton } from '#ui/page/BackButton.tsx';
import { useNamedByFrame } from '#ui/page/frameContext.ts';
import { PageFrame } from '#ui/page/PageFrame.tsx';
import { PageHeader } from '#ui/page/PageHeader.tsx';
import { SettingsColumns } from './SettingsColumns.tsx';

/** Shows a page that belongs to the recording settings, with a link back to them. */
export function SettingsFrame({ title, children }: { title: string; children: ReactNode }) {
  const { t } = useTranslation();
  const navigate = useNavigate();
  // If set, the breadcrumb and back button are left out and the title remains only for screen
  // readers.
  const namedByFrame = useNamedByFrame();
  // The back button, the last crumb and the current section all use this path, so they can't
  // disagree.
  const section = appRoutes.settingsRecording;
  const crumbs = [
    { label: t('settings.title'), to: appRoutes.settings },
    { label: t('settings.recordingRecognition'), to: section },
  ];
  return (
    <PageFrame width="wide">
      <PageHeader
        title={title}
        breadcrumb={namedByFrame ? [] : crumbs}
        leading={
          !namedByFrame && <BackButton label={t('common.back')} onClick={() => navigate(section)} />
        }
        className={namedByFrame ? 'sr-only' : undefined}
      />
      <SettingsColumns activePath={section}>
        <section aria-label={title} className="min-w-0">
          {children}
        </section>
      </SettingsColumns>
    </PageFrame>
  );
}
