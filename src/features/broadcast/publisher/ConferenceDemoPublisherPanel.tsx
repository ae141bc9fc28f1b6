/*
 * Stands in for the real panel with the same frame and a handle of the same kind, so a caller can
 * drive either one. Starting only calls `onStart`, from the button or through the handle.
 */
import { type Ref, useImperativeHandle } from 'react';
import { useTranslation } from '#texts/texts.ts';
import { VideoOffIcon } from '#ui/icons/icons.ts';
import { PublisherFrame, StartBroadcastButton } from './PublisherFrame.tsx';
import type { ConferencePublisherHandle } from './publisherHandle.ts';

interface ConferenceDemoPublisherPanelProps {
  ref?: Ref<ConferencePublisherHandle>;
  controlled: boolean;
  onStart?: () => void;
}

/** What the guide shows in the place of a broadcast. It opens no camera and sends nothing. */
export function ConferenceDemoPublisherPanel({
  ref,
  controlled,
  onStart,
}: ConferenceDemoPublisherPanelProps) {
  const { t } = useTranslation();
  useImperativeHandle(
    ref,
    () => ({
      // Resolves as soon as `onStart` has returned, as there is no connection to wait for. The
      // other methods have nothing to stop or to record.
      start: async () => onStart?.(),
      stop() {},
      leaveAudience: () => true,
      recordingStream: () => undefined,
    }),
    [onStart],
  );
  return (
    <PublisherFrame
      stage={<VideoOffIcon size={22} />}
      action={
        <>
          <p className="text-sm text-muted">{t('conference.media.publisherIdle')}</p>
          {!controlled && <StartBroadcastButton onClick={onStart} />}
        </>
      }
    />
  );
}
