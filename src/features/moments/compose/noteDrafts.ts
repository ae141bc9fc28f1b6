import { asText } from '#base/asText.ts';
import { isRecord } from '#base/isRecord.ts';
import type { TextKey } from '#i18n/keys.ts';
import { assetFileRules } from '#models/assets/fileRules.ts';
import { onSessionReset } from '#transport/session/generation.ts';
import { userRecord } from '#transport/session/userStorage.ts';
import { storedDraft, storeDraft } from '#ui/saving/storedDraft.ts';

/** Limits for notes, and for texts with files. */
export const NOTE_DRAFT_MAX_FILES = 20;
export const COMPOSE_TEXT_LIMIT = 100_000;

export interface NoteDraft {
  title: string;
  markdown: string;
  /** The knowledge folder for the note. */
  folder?: { id: number; name: string };
}

function parseNoteDraft(stored: unknown): NoteDraft | undefined {
  if (!isRecord(stored)) return undefined;
  const { title, markdown, folder } = stored;
  return {
    title: asText(title),
    markdown: asText(markdown),
    folder:
      isRecord(folder) && typeof folder.id === 'number'
        ? { id: folder.id, name: asText(folder.name) }
        : undefined,
  };
}

/**
 * The draft of this tab. On computers, each tab has its own draft, which is lost when the tab is closed. On phones, all
 * tabs share one draft.
 */
const tabDraft = (owner: string) => userRecord('noteDraft', parseNoteDraft, { userId: owner });

/** The place of the note among the unsaved texts on the device. */
export const notePlace = { kind: 'note', name: 'quick' };

/** The attachments by user id. They stay in memory until the page is closed. */
const attachments = new Map<string, File[]>();

const isFilled = ({ title, markdown, folder }: NoteDraft): boolean =>
  title.trim() !== '' || markdown.trim() !== '' || folder !== undefined;

/** The drafts as they were when this page first read them, by user id. */
const restoredDrafts = new Map<string, NoteDraft | undefined>();
onSessionReset(() => restoredDrafts.clear());

export function readNoteDraft(owner: string): NoteDraft | undefined {
  if (!owner) return undefined;
  const draft = tabDraft(owner).read();
  if (!restoredDrafts.has(owner)) restoredDrafts.set(owner, draft);
  return draft;
}

/** Returns the draft that the previous page has left. The user may have changed or saved it since. */
export const restoredNoteDraft = (owner: string): NoteDraft | undefined =>
  restoredDrafts.get(owner);

export function writeNoteDraft(owner: string, draft: NoteDraft): void {
  if (!owner) return;
  if (isFilled(draft)) tabDraft(owner).write(draft);
  else tabDraft(owner).remove();
  keepOnDevice(draft);
}

const joinTexts = (...texts: string[]): string => texts.filter((text) => text.trim()).join('\n\n');

export const wordsOf = ({ title, markdown }: NoteDraft): string => joinTexts(title, markdown);

/** Joins two notes into one. If both have a title, the first title becomes part of the text. */
export function joinNotes(first: NoteDraft, second: NoteDraft): NoteDraft {
  const hasTitle = second.title.trim() !== '';
  return {
    title: hasTitle ? second.title : first.title,
    markdown: joinTexts(hasTitle ? first.title : '', first.markdown, second.markdown),
    folder: second.folder ?? first.folder,
  };
}

/** Stores the text of the draft on the device, so that the next visit can offer it after the tab was closed. */
export function keepOnDevice(draft: NoteDraft): void {
  const words = wordsOf(draft);
  const deviceDraft = storeDraft(words, notePlace);
  if (!words) deviceDraft.remove();
}

export function clearNoteDraft(owner: string): void {
  if (!owner) return;
  attachments.delete(owner);
  tabDraft(owner).remove();
  storedDraft(notePlace).remove();
}

export const noteDraftAttachments = (owner: string): File[] => attachments.get(owner) ?? [];

export function setNoteDraftAttachments(owner: string, files: File[]): void {
  if (owner && files.length > 0) attachments.set(owner, files);
  else attachments.delete(owner);
}

export function hasNoteDraft(owner: string): boolean {
  const draft = readNoteDraft(owner);
  return (draft !== undefined && isFilled(draft)) || noteDraftAttachments(owner).length > 0;
}

/** Adds the accepted files, up to the limit. `skippedKey` says why the first rejected file was not accepted. */
export function mergeDraftFiles(
  existing: File[],
  picked: Iterable<File>,
): { files: File[]; skippedKey?: TextKey } {
  const { files, skippedKey } = assetFileRules.admit(picked);
  return { files: [...existing, ...files].slice(0, NOTE_DRAFT_MAX_FILES), skippedKey };
}
