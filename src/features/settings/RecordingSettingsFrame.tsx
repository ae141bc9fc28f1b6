/*
 * Lays out a page below the recording settings, with a header above and the list of sections next
 * to the content. The exported component supplies the path, breadcrumb and back button of the
 * recording settings, and the inner one decides whether they are shown.
 */
import type { ReactNode } from 'react';
import { useNavigate } from 'react-router';
import { appRoutes } from '#routing/paths.ts';
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { BackButton } from '#ui/page/BackButton.tsx';
import { PageFrame } from '#ui/page/PageFrame.tsx';
import { type Crumb, PageHeader } from '#ui/page/PageHeader.tsx';
import { useNamedByFrame } from '#ui/page/frameContext.ts';
import { SettingsColumns } from './SettingsColumns.tsx';

interface SettingsFrameProps {
  title: string;
  /**
   * Must equal the path of a section exactly, or no section is marked as current.
   */
  activePath: string;
  /**
   * The pages above this one, outermost first. The page itself is left out, since its title is
   * passed separately.
   */
  crumbs: readonly Crumb[];
  /** Stands before the title. */
  leading?: ReactNode;
  className?: string;
  children: ReactNode;
}

/** The page around settings that have an address of their own below a section. */
function SettingsFrame({
  title,
  activePath,
  crumbs,
  leading,
  className,
  children,
}: SettingsFrameProps) {
  // If set, the breadcrumb and the leading element are dropped and the header is hidden visually,
  // but screen readers still get the title.
  const namedByFrame = useNamedByFrame();
  return (
    <PageFrame width="wide" className={className}>
      <PageHeader
        title={title}
        breadcrumb={namedByFrame ? [] : crumbs}
        leading={!namedByFrame && leading}
        className={cn(namedByFrame && 'sr-only')}
      />
      <SettingsColumns activePath={activePath}>
        <section aria-label={title} className="min-w-0">
          {children}
        </section>
      </SettingsColumns>
    </PageFrame>
  );
}

/** The page around one thing among the settings for recordings, with the way back to them. */
export function RecordingSettingsFrame({
  title,
  children,
}: {
  title: string;
  children: ReactNode;
}) {
  const { t } = useTranslation();
  // The back button opens a fixed path instead of going back in the history, so it also works if
  // this page was opened directly.
  const navigate = useNavigate();
  return (
    <SettingsFrame
      title={title}
      activePath={appRoutes.settingsRecording}
      crumbs={[
        { label: t('settings.title'), to: appRoutes.settings },
        { label: t('settings.recordingRecognition'), to: appRoutes.settingsRecording },
      ]}
      leading={
        <BackButton
          label={t('common.back')}
          onClick={() => navigate(appRoutes.settingsRecording)}
        />
      }
    >
      {children}
    </SettingsFrame>
  );
}
