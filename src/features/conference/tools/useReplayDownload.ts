import { useEffect, useRef, useState } from 'react';
import { waitUnlessAborted } from '#base/abortable.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { ConferenceReplayKind } from '#models/conferences/broadcast.ts';
import type {
  ConferenceReplayAccessRecord,
  ConferenceReplayPart,
} from '#models/conferences/replayAccess.ts';
import type { ConferenceSessionDetailRecord } from '#models/conferences/sessionDetail.ts';
import { useSaving } from '#ui/toast/useSaving.ts';
import { downloadTextFile } from '../sessionExport.ts';
import { replayFileName } from './sessionFiles.ts';

export type LoadReplayAccess = () => Promise<ConferenceReplayAccessRecord>;

/** Media types of error pages, which the service may send in place of a file. */
const errorPages = /text\/html|application\/xml/;

/** Downloads a part of a replay. Returns undefined if the browser doesn't let this page read the file. */
async function readPart(
  { playback_url }: ConferenceReplayPart,
  signal: AbortSignal,
): Promise<Blob | undefined> {
  const answer = await fetch(playback_url, {
    credentials: 'omit',
    referrerPolicy: 'no-referrer',
    signal,
  }).catch((failure: unknown) => {
    if (signal.aborted) throw failure;
    return undefined;
  });
  if (!answer) return undefined;
  if (!answer.ok) throw new Error(`The replay could not be loaded (status ${answer.status})`);
  const file = await answer.blob();
  if (file.size === 0 || errorPages.test(file.type))
    throw new Error('The response is not a media file');
  return file;
}

/** Lets the user save the parts of a replay, each as a separate file. */
export function useReplayDownload(
  detail: ConferenceSessionDetailRecord,
  loaders: Partial<Record<ConferenceReplayKind, LoadReplayAccess>>,
) {
  const { t } = useTranslation();
  const { saving, save } = useSaving();
  const [loaded, setLoaded] = useState<{
    kind: ConferenceReplayKind;
    parts: ConferenceReplayPart[];
  }>({ kind: 'video', parts: [] });
  /** Set when the browser doesn't let this page read the files. The user then gets plain links. */
  const [isUnreadable, setUnreadable] = useState(false);
  const running = useRef<AbortController>(undefined);
  const cancel = () => running.current?.abort();
  useEffect(() => cancel, []);

  async function fetchReplay(
    kind: ConferenceReplayKind,
    partNumber: number | undefined,
    signal: AbortSignal,
  ): Promise<void> {
    setUnreadable(false);
    const { parts } = await waitUnlessAborted(loaders[kind]!(), signal);
    setLoaded({ kind, parts });
    if (partNumber === undefined && parts.length > 1) return;
    const part =
      partNumber === undefined ? parts[0] : parts.find((each) => each.part_number === partNumber);
    if (!part) throw new Error('The replay does not have this part');
    const file = await readPart(part, signal);
    if (!file) return setUnreadable(true);
    const type = part.mime_type || file.type;
    await downloadTextFile(file, replayFileName(detail, kind, part.part_number, type));
  }

  return {
    ...loaded,
    isUnreadable,
    downloading: saving,
    cancel,
    /** Saves one part of a replay. Without a part number, the user can choose from several parts. */
    download: (kind: ConferenceReplayKind, partNumber?: number) =>
      save(async () => {
        running.current = new AbortController();
        const { signal } = running.current;
        await fetchReplay(kind, partNumber, signal).catch((failure: unknown) => {
          if (!signal.aborted) throw failure;
        });
      }, t('detail.exportFailed')),
  };
}
