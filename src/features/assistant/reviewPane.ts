import { create } from 'zustand';
import type { ReviewedFile } from '#features/projects/records.ts';
import type { ProfileChatArtifact, ProfileChatReference } from './chat/records.ts';

/** What the frame can show beside the page. */
export type ReviewContent =
  | { kind: 'artifact'; artifact: ProfileChatArtifact }
  | { kind: 'liveRecording'; recordingKey: string }
  | { kind: 'moment'; momentId: number; segmentIds?: string[] }
  | ({ kind: 'file' } & ReviewedFile)
  | {
      kind: 'diff';
      key: string;
      before: string;
      after: string;
      path?: string;
      onAccept?: () => Promise<void>;
      onDiscard?: () => Promise<void>;
    }
  | { kind: 'sources'; key: string; references: ProfileChatReference[]; index?: number };

export type NewReviewItem = ReviewContent & { title?: string };

interface OpeningOptions {
  /** Leaves in front what is there. */
  background?: boolean;
}

/** Puts a question about an artifact into the composer of the assistant. */
export type AskAssistant = (text: string, artifact: { id: string; title: string }) => void;

interface ReviewPane {
  /** The frame's pane beside the page; absent where there is none. */
  pane?: {
    isOpen: boolean;
    open: (item: NewReviewItem, options?: OpeningOptions) => void;
    /** Shows the newer revisions of the artifacts that it holds. */
    refresh: (artifacts: ProfileChatArtifact[]) => void;
  };
  /** Installed by the assistant's page while it is shown. */
  askAssistant?: AskAssistant;
}

/** Where the frame and the assistant meet: each puts here what the other may use. */
export const useReviewPane = create<ReviewPane>()(() => ({}));

/** Shows something beside the page. Answers whether there is a place for it. */
export function openBesidePage(item: NewReviewItem, options?: OpeningOptions): boolean {
  const { pane } = useReviewPane.getState();
  pane?.open(item, options);
  return pane !== undefined;
}
