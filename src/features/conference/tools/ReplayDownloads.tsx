/*
 * Draws the menu entries for recordings, with all changing state supplied by useReplayDownload. A
 * click on video or audio makes the hook load the list of parts. A single part is saved at once;
 * with several, the hook stops there, and the part buttons that appear here call it again with a
 * number. If the browser can't read a file, plain links replace the part buttons.
 */
import { Fragment } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import type { ConferenceReplayKind } from '#models/conferences/broadcast.ts';
import type { ConferenceSessionDetailRecord } from '#models/conferences/sessionDetail.ts';
import { Button } from '#ui/base/Button.tsx';
import { AudioLinesIcon, DownloadIcon, VideoIcon } from '#ui/icons/icons.ts';
import { ExportButton } from './ExportButton.tsx';
import type { useReplayDownload } from './useReplayDownload.ts';

interface ReplayDownloadsProps {
  detail: ConferenceSessionDetailRecord;
  /**
   * Its kind and parts describe the recording loaded last. Before the first load they are "video"
   * and an empty list.
   */
  replay: ReturnType<typeof useReplayDownload>;
  hasAudioLoader: boolean;
}

/**
 * Indexed by replay kind. "as const" keeps the text keys as literal types instead of widening them
 * to string.
 */
const look = {
  video: {
    icon: VideoIcon,
    download: 'conference.export.video',
    open: 'conference.export.openVideo',
    hint: 'conference.export.browserSave',
  },
  audio: {
    icon: AudioLinesIcon,
    download: 'conference.export.audio',
    open: 'conference.export.openAudio',
    hint: 'conference.export.browserSaveAudio',
  },
} as const;

/** Shows plain links to the files. Needed if the browser doesn't let this page read them. */
function BrowserDownloads({ replay: { kind, parts } }: Pick<ReplayDownloadsProps, 'replay'>) {
  const { t } = useTranslation();
  // The hook stores kind and parts together before it reads a file, so the icon and labels here
  // match the linked parts. Part numbers are added only if there are several: two parts give "(1)"
  // and "(2)" after the label.
  const { icon: Icon, open, hint } = look[kind];
  return (
    <>
      <p className="vl-conference-export__note">{t(hint)}</p>
      {parts.map(({ part_number, playback_url }) => (
        <a
          key={part_number}
          href={playback_url}
          download
          target="_blank"
          rel="noreferrer"
          className="vl-conference-export__item"
        >
          <Icon size={16} />
          {t(open)}
          {parts.length > 1 && ` (${part_number})`}
        </a>
      ))}
    </>
  );
}

/** Shows buttons for downloading the video and the sound of a session. */
export function ReplayDownloads({ detail, replay, hasAudioLoader }: ReplayDownloadsProps) {
  const { t } = useTranslation();
  // Part buttons appear only below the kind they were loaded for: after loading audio with three
  // parts, three buttons follow the audio button and none follow the video button.
  const { kind: knownKind, parts, isUnreadable, downloading, download, cancel } = replay;
  // Undefined if the session has no broadcast, the broadcast no replay, or the replay no entry for
  // this kind.
  const statusOf = (kind: ConferenceReplayKind) => detail.broadcast?.replay?.[kind]?.status;
  // An incomplete recording can still be downloaded. With video "ready" and audio "failed", only
  // the video button is enabled, and the note about unavailable recordings stays away because it
  // needs both to be unplayable.
  const isPlayable = (kind: ConferenceReplayKind) =>
    ['ready', 'partial'].includes(statusOf(kind) ?? '') && (kind === 'video' || hasAudioLoader);
  return (
    <>
      {(['video', 'audio'] as const).map((kind) => (
        <Fragment key={kind}>
          <ExportButton
            icon={look[kind].icon}
            disabled={!isPlayable(kind) || downloading}
            onClick={() => void download(kind)}
          >
            {t(downloading ? 'conference.export.downloading' : look[kind].download)}
          </ExportButton>
          {kind === knownKind &&
            parts.length > 1 &&
            !isUnreadable &&
            parts.map(({ part_number }) => (
              <ExportButton
                key={part_number}
                icon={DownloadIcon}
                disabled={downloading}
                onClick={() => void download(kind, part_number)}
              >
                {t('conference.export.part', { n: part_number })}
              </ExportButton>
            ))}
        </Fragment>
      ))}
      {downloading && (
        <Button variant="ghost" size="sm" onClick={cancel}>
          {t('common.cancel')}
        </Button>
      )}
      {isUnreadable && <BrowserDownloads replay={replay} />}
      {!isPlayable('video') && !isPlayable('audio') && (
        <p className="vl-conference-export__note">{t('conference.export.unavailable')}</p>
      )}
      {statusOf('video') === 'partial' && (
        <p className="vl-conference-export__note">{t('conference.export.partial')}</p>
      )}
    </>
  );
}
