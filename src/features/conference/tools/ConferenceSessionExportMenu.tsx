/*
 * Offers a popover menu with two separate export paths. Text files are built in the page from the
 * session detail and, during a broadcast, the live state, and are then saved by this component.
 * Recordings go through the replay hook, whose state and callbacks are handed on to the buttons in
 * the lower part of the menu.
 */
import { useId, useState } from 'react';
import type { ConferenceLiveState } from '#features/live/events/liveState.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { ConferenceSessionDetailRecord } from '#models/conferences/sessionDetail.ts';
import { Button } from '#ui/base/Button.tsx';
import { IconButton } from '#ui/base/IconButton.tsx';
import { Popover } from '#ui/base/Popover.tsx';
import {
  CaptionsIcon,
  DownloadIcon,
  FileBracesIcon,
  FileTextIcon,
  ScrollTextIcon,
  XIcon,
} from '#ui/icons/icons.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { downloadTextFile } from '../sessionExport.ts';
import { ExportButton } from './ExportButton.tsx';
import { ReplayDownloads } from './ReplayDownloads.tsx';
import { type SessionFileKind, sessionFileName, sessionFiles } from './sessionFiles.ts';
import { type LoadReplayAccess, useReplayDownload } from './useReplayDownload.ts';
import './tools.css';

/**
 * The keys also decide which text files the menu lists, and in what order. A new kind in
 * sessionFiles appears only once it has an icon here, and each key needs an entry there and a
 * label under conference.export.
 */
const icons = {
  data: FileBracesIcon,
  summary: FileTextIcon,
  transcript: ScrollTextIcon,
  subtitles: CaptionsIcon,
};

interface ConferenceSessionExportMenuProps {
  detail: ConferenceSessionDetailRecord;
  /** Set during the broadcast. */
  live?: ConferenceLiveState;
  loadVideo: LoadReplayAccess;
  /**
   * Without it, the audio button stays disabled. That matters because the replay hook calls the
   * loader without checking that it exists.
   */
  loadAudio?: LoadReplayAccess;
}

/** Lets the audience save the texts and the recordings of a session. */
export function ConferenceSessionExportMenu({
  detail,
  live,
  loadVideo,
  loadAudio,
}: ConferenceSessionExportMenuProps) {
  const { t } = useTranslation();
  // Ties the heading to the popover as its accessible name. A generated id stays unique if several
  // menus are on the page.
  const titleId = useId();
  const report = useErrorToast();
  const [isOpen, setOpen] = useState(false);
  // Called here and not inside the popover, so the loaded parts and a running download belong to
  // this component and don't depend on the menu being open. The hook aborts the download when this
  // component unmounts.
  const replay = useReplayDownload(detail, { video: loadVideo, audio: loadAudio });

  // The menu closes only after a successful save. After a failure it stays open, so the user can
  // try again or pick another format.
  async function save(kind: SessionFileKind) {
    const { write, mediaType } = sessionFiles[kind];
    try {
      // The text is written at the moment of the click, so a file saved during a broadcast holds
      // what had arrived by then. Writing inside the try block means that an error while building
      // the text is reported like a failed save.
      await downloadTextFile(write(detail, live), sessionFileName(detail, kind), mediaType);
      setOpen(false);
    } catch (failure) {
      report(failure, { message: t('detail.exportFailed') });
    }
  }

  const title = t('conference.export.title');
  return (
    <Popover.Root open={isOpen} onOpenChange={setOpen}>
      <Popover.Trigger asChild>
        <Button variant="outline" size="sm" aria-label={title} tooltip className="self-center">
          <DownloadIcon size={15} />
          <span className="max-sm:sr-only">{title}</span>
        </Button>
      </Popover.Trigger>
      <Popover.Content align="end" aria-labelledby={titleId} className="vl-conference-export">
        <header>
          <h3 id={titleId}>{title}</h3>
          <Popover.Close asChild>
            <IconButton aria-label={t('common.close')} className="text-muted hover:text-ink">
              <XIcon size={16} />
            </IconButton>
          </Popover.Close>
        </header>
        {live && <p className="vl-conference-export__note">{t('conference.export.snapshot')}</p>}
        {(Object.keys(icons) as SessionFileKind[]).map((kind) => (
          <ExportButton
            key={kind}
            icon={icons[kind]}
            disabled={!sessionFiles[kind].exists(detail, live)}
            onClick={() => void save(kind)}
          >
            {t(`conference.export.${kind}`)}
          </ExportButton>
        ))}
        <hr />
        <ReplayDownloads detail={detail} replay={replay} hasAudioLoader={loadAudio !== undefined} />
      </Popover.Content>
    </Popover.Root>
  );
}
