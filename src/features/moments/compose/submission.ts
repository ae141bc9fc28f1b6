/** Content that the user has entered without a recording: a link, a text with files, or a note. */
export interface ComposeSubmission {
  title: string;
  text: string;
  uri: string;
  files: File[];
  knowledge: { folder_id?: number; folder_name?: string; tags: string[] };
}

/** Callback for the progress of an upload, from 0 to 1. */
export type OnProgress = (fraction: number) => void;

/** Function that saves the content. Resolves to true if a moment has been created. */
export type SubmitCompose = (
  submission: ComposeSubmission,
  onProgress?: OnProgress,
) => Promise<boolean>;
