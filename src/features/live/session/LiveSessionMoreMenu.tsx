/*
 * Builds the menu for a running recording: first a label that tells where the sound comes from,
 * then the actions. Sharing and the floating window appear just when they are possible, while the
 * full-screen summary is always offered. Sharing and the summary are left to the parent through
 * callbacks, but the floating window is opened from here.
 */
import { isSystemAudioCaptureAvailable } from '#features/microphone/sources/systemAudioAvailability.ts';
import { isRecording } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { recordingSourceOptions } from '#features/recording/dock/recordingSources.ts';
import { useTranslation } from '#i18n/texts.ts';
import { DropdownMenu } from '#ui/common/DropdownMenu.tsx';
import { MoreMenu } from '#ui/common/MoreMenu.tsx';
import { Maximize2Icon, PictureInPicture2Icon, Share2Icon } from '#ui/icons/icons.ts';
import { useFloatingTranscript } from './useFloatingTranscript.ts';

function SourceRow() {
  const { t } = useTranslation();
  const source = useRecorderStore((recorder) => recorder.source);
  // Undefined without a chosen microphone, and then the second line of the label is left out.
  const microphone = useRecorderStore((recorder) => recorder.microphone?.label);
  // Where system audio can't be captured, the stored source is ignored. For example, a stored
  // `system` is then shown as `microphone`, and the name of the microphone appears below it.
  const shown = isSystemAudioCaptureAvailable() ? source : 'microphone';
  // The assertion relies on an entry in `recordingSourceOptions` for each possible source,
  // including `microphone`. A new source without an entry would throw here and break the whole
  // menu.
  const { icon: Icon, labelKey } = recordingSourceOptions.find(({ value }) => value === shown)!;
  return (
    <DropdownMenu.Label className="flex items-center gap-2 font-medium">
      <Icon size={16} className="shrink-0" />
      <span className="min-w-0">
        {t('record.source.label')} · {t(labelKey)}
        {shown !== 'system' && microphone && (
          <span className="block truncate font-normal text-faint">{microphone}</span>
        )}
      </span>
    </DropdownMenu.Label>
  );
}

interface LiveSessionMoreMenuProps {
  /** Undefined if there is nothing to share. */
  onShare?: () => void;
  onFocusSummary: () => void;
}

/** A menu with the actions of a running recording that are rarely needed. */
export function LiveSessionMoreMenu({ onShare, onFocusSummary }: LiveSessionMoreMenuProps) {
  const { t } = useTranslation();
  const recording = useRecorderStore(isRecording);
  // Undefined while the window is open or if the application has none, so the item disappears in
  // both cases. The hook must run on each render, hence the check is made below and not around
  // this call.
  const openFloating = useFloatingTranscript();
  return (
    <MoreMenu label={t('ui2.live.more')} iconSize={18} modal={false}>
      <SourceRow />
      <DropdownMenu.Separator />
      {onShare && (
        <DropdownMenu.Item onSelect={onShare}>
          <Share2Icon size={16} />
          {t('liveShare.action')}
        </DropdownMenu.Item>
      )}
      <DropdownMenu.Item onSelect={onFocusSummary}>
        <Maximize2Icon size={16} />
        {t('record.liveSummaryFullscreen')}
      </DropdownMenu.Item>
      {recording && openFloating && (
        <DropdownMenu.Item onSelect={() => void openFloating()}>
          <PictureInPicture2Icon size={16} />
          {t('record.floatingWindow')}
        </DropdownMenu.Item>
      )}
    </MoreMenu>
  );
}
