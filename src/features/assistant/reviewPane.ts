import { createContext } from 'react';
import { create } from 'zustand';
import type { ReviewedFile } from '#features/projects/records.ts';
import type { ProfileChatArtifact, ProfileChatReference } from './chat/records.ts';

/** The contents that the review pane can show. */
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
  /** Set to open the item without bringing it to the front. */
  background?: boolean;
}

/** Puts a question about an artifact into the composer of the assistant. */
export type AskAssistant = (text: string, artifact: { id: string; title: string }) => void;

interface ReviewPane {
  /** The review pane. Undefined if the frame of the page has none. */
  pane?: {
    isOpen: boolean;
    open: (item: NewReviewItem, options?: OpeningOptions) => void;
    /** Shows the newest revisions of the artifacts that are open in the pane. */
    refresh: (artifacts: ProfileChatArtifact[]) => void;
  };
  /** Set while the assistant's page is shown. */
  askAssistant?: AskAssistant;
}

/**
 * Connects the frame with the assistant. The frame provides the review pane, and the assistant's page provides
 * `askAssistant`.
 */
export const useReviewPane = create<ReviewPane>()(() => ({}));

/** Opens an item in the review pane. Returns false if there is no review pane. */
export function openBesidePage(item: NewReviewItem, options?: OpeningOptions): boolean {
  const { pane } = useReviewPane.getState();
  pane?.open(item, options);
  return pane !== undefined;
}

export const opensNothing = (): boolean => false;

/** Opens an item beside the chat, and returns whether that was possible. Only threads of the workspace have room for it. */
export const OpenBesideContext = createContext<(item: NewReviewItem) => boolean>(opensNothing);
