import { useEffect, useEffectEvent, useRef } from 'react';
import { useTranslation } from '#texts/texts.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { retryRecordingProjectLinks, useRecordingLinkFailures } from './recordingLinks.ts';

/** Tells once of each recording that could not be filed in its project, and offers to try again. */
export function RecordingProjectLinkNotice() {
  const { t } = useTranslation();
  const show = useToast();
  const failed = useRecordingLinkFailures((store) => store.failed);
  const told = useRef(new Set<string>());

  const tell = useEffectEvent(() => {
    for (const { project, momentId } of failed) {
      const key = `${project.id}:${momentId}`;
      if (told.current.has(key)) continue;
      told.current.add(key);
      const retry = () => {
        told.current.delete(key);
        retryRecordingProjectLinks();
      };
      show(t('ui2.shell.meeting.linkFailed', { name: project.name }), 'warning', {
        persistent: true,
        action: { label: t('common.retry'), onClick: retry },
      });
    }
  });
  useEffect(() => tell(), [failed]);
  return null;
}
