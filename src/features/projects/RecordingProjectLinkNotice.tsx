import { useEffect, useEffectEvent, useRef } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { linkKey } from './filedLinks.ts';
import { useRecordingLinkFailures } from './recordingLinks.ts';

/** Shows a toast for each recording that couldn't be added to its project, with a button to retry if that can help. */
export function RecordingProjectLinkNotice() {
  const { t } = useTranslation();
  const show = useToast();
  const { failed, retry } = useRecordingLinkFailures();
  /** Functions that dismiss the shown toasts, by the key of the recording's link. */
  const told = useRef(new Map<string, () => void>());

  const tell = useEffectEvent(() => {
    const keys = new Set(failed.map(linkKey));
    for (const [key, dismiss] of told.current) {
      if (keys.has(key)) continue;
      dismiss();
      told.current.delete(key);
    }
    for (const link of failed) {
      const key = linkKey(link);
      if (told.current.has(key)) continue;
      const tryAgain = () => {
        told.current.delete(key);
        retry();
      };
      const { name } = link.project;
      if (link.isRefused) {
        const message = t('ui2.shell.meeting.linkRefused', { name });
        told.current.set(key, show(message, 'warning', { persistent: true }));
        continue;
      }
      const message = t('ui2.shell.meeting.linkFailed', { name });
      const options = { persistent: true, action: { label: t('common.retry'), onClick: tryAgain } };
      told.current.set(key, show(message, 'warning', options));
    }
  });
  useEffect(() => tell(), [failed]);
  return null;
}
