import { Link } from 'react-router';
import { useIsMiniProgram } from '#hosts/miniProgram.ts';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { Notice } from '#ui/base/Notice.tsx';

interface MiniProgramRecordingNoticeProps {
  className?: string;
  showDownload?: boolean;
}

/**
 * Warns that a recording in the mini program ends with its page, and links to the full application, which has no such
 * limit.
 */
export function MiniProgramRecordingNotice({
  className,
  showDownload = false,
}: MiniProgramRecordingNoticeProps) {
  const { t } = useTranslation();
  if (!useIsMiniProgram()) return null;
  return (
    <Notice
      className={className}
      action={
        showDownload && (
          <Link className="font-medium text-accent" to={appRoutes.download}>
            {t('ui2.miniProgram.download.appPromptAction')}
          </Link>
        )
      }
    >
      {t('miniProgramRecording.notice')}
    </Notice>
  );
}
