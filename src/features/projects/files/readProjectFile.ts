import type { TextKey } from '#i18n/keys.ts';
import { snapshotApi } from '../api.ts';
import { getProjectsBridge } from '../device/projectsBridge.ts';
import { localToolFailureKey } from '../failures.ts';
import type { ReviewedFile } from '../records.ts';
import { type BinaryPreviewKind, binaryPreviewKind } from './binaryPreviewKind.ts';
import { listCloudFiles } from './listCloudFiles.ts';

/** What has been read of a file. */
export interface FileContent {
  text: string;
  /** Where the text goes on, -1 when it is complete. */
  nextOffset: number;
  /** The text was taken out of a document. */
  extracted: boolean;
  /** Which state of the file it is. */
  version?: string;
  /** For a file that is no text: where it lies. */
  binary?: { kind: BinaryPreviewKind; url: string };
}

type ProjectFile = ReviewedFile & { projectId: string };

/** A failure in the folder on this computer, for which the user is told a reason. */
export class LocalFileFailure extends Error {
  constructor(readonly key: TextKey) {
    super(key);
  }
}

export const fileFailureKey = (
  failure: unknown,
  otherwise: TextKey = 'projects.files.failures.other',
): TextKey => (failure instanceof LocalFileFailure ? failure.key : otherwise);

async function readLocal({ projectId, path }: ProjectFile, offset: number): Promise<FileContent> {
  const outcome = await getProjectsBridge()!.readFile(projectId, { path, offset });
  if (!outcome.ok) throw new LocalFileFailure(localToolFailureKey(outcome.failure));
  const { content, nextOffset, extracted, sha256 } = outcome;
  return { text: content, nextOffset, extracted, version: sha256 };
}

/** The version that is there now, for a file that was found by its name alone. */
async function findVersion({ projectId, path }: ProjectFile): Promise<string | undefined> {
  const { files } = await listCloudFiles(projectId);
  return files.find((file) => file.path === path)?.version_id;
}

async function readCloud(file: ProjectFile, offset: number): Promise<FileContent> {
  const { projectId, path } = file;
  const kind = binaryPreviewKind(path);
  const versionId = kind && (file.versionId ?? (await findVersion(file)));
  if (versionId) {
    const { download_url } = await snapshotApi.getSnapshotFileDownload(projectId, versionId);
    const binary = { kind, url: download_url };
    return { text: '', nextOffset: -1, extracted: false, version: versionId, binary };
  }
  const window = await snapshotApi.readSnapshotFile(projectId, path, offset);
  const version = window.file?.version_id;
  return { text: window.content, nextOffset: window.next_offset, extracted: false, version };
}

/**
 * Reads on where the text so far ends. One that is complete, or was changed meanwhile, is read anew as far as it was
 * shown.
 */
export async function readProjectFile(
  file: ProjectFile,
  before?: FileContent,
): Promise<FileContent> {
  if (before?.binary) {
    const versionId = await findVersion(file);
    return versionId === before.version ? before : readCloud({ ...file, versionId }, 0);
  }
  const read = file.source === 'cloud' ? readCloud : readLocal;
  async function readOn(known: FileContent): Promise<FileContent> {
    const next = await read(file, known.nextOffset);
    // Somebody has changed it since: what was read before and what follows are two texts.
    if (next.version !== known.version) return read(file, 0);
    if (next.nextOffset === known.nextOffset) throw new Error('The file is read no further');
    return { ...next, text: known.text + next.text };
  }
  const goesOn = before !== undefined && before.nextOffset > 0;
  let content = goesOn ? await readOn(before) : await read(file, 0);
  const isSame = content.version !== undefined && content.version === before?.version;
  if (isSame && !goesOn) return before;
  while (content.nextOffset > 0 && content.text.length < (before?.text.length ?? 0))
    content = await readOn(content);
  return content;
}
