import '#base/unbuilt.ts';
import { getOlderDesktopHost } from '#hosts/desktop/host.ts';

export interface LocalFileEntry {
  /** Below the project's folder, with "/" between its parts. */
  path: string;
  isDir: boolean;
}

export interface ListFilesRequest {
  path: string;
  depth: number;
  limit: number;
  pageToken?: string;
}

/** What a tool answers that works in a project's folder. */
export type LocalToolOutcome =
  | { ok: true; tool: 'list_files'; entries: LocalFileEntry[]; nextPageToken: string }
  | { ok: false; failure: string; message: string };

/** The way to the project folders on this computer. */
export interface ProjectsBridge {
  listFiles(projectId: string, request: ListFilesRequest): Promise<LocalToolOutcome>;
}

/** Nothing outside the desktop shell. */
export const getProjectsBridge = (): ProjectsBridge | undefined =>
  getOlderDesktopHost()?.projects as ProjectsBridge | undefined;
