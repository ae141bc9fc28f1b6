import type { DesktopPlugins } from './contract.ts';
import { getDesktopPlugin } from './host.ts';

export type RecordingFiles = DesktopPlugins['RecordingLocalFile'];

/** What keeps recordings as files, in desktop applications that can. */
export const getRecordingFilesPlugin = (): RecordingFiles | undefined =>
  getDesktopPlugin('RecordingLocalFile', [
    'getSettings',
    'chooseDirectory',
    'begin',
    'append',
    'finalizeRecording',
    'discard',
    'list',
    'get',
    'read',
    'update',
    'remove',
    'playbackUrl',
  ]);
