/** What a sheet or the quick note hands over to be saved, as it was typed. */
export interface ComposeSubmission {
  title: string;
  text: string;
  uri: string;
  files: File[];
  knowledge: { folder_id?: number; folder_name?: string; tags: string[] };
}

/** Told how much of a file has been sent, from 0 to 1. */
export type OnProgress = (fraction: number) => void;

/** Saves it. True once there is a moment. */
export type SubmitCompose = (
  submission: ComposeSubmission,
  onProgress?: OnProgress,
) => Promise<boolean>;
