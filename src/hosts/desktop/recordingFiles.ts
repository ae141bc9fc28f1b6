import type { DesktopPlugins } from './contract.ts';
import { getDesktopPlugin } from './host.ts';

export type RecordingFiles = DesktopPlugins['RecordingLocalFile'];

/** Returns the plugin that stores recordings as files, if the shell has it. */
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
