import type { RefObject } from 'react';
import type { StoreApi } from 'zustand';
import type { MomentContext } from '#routing/assistantTask.ts';

/** Where a chat page stands. */
export interface ChatPlace {
  /**
   * A thread of the workspace frame, whose sidebar lists the others; a page of its own with a list beside it; or a panel
   * beside or over another page.
   */
  kind: 'thread' | 'page' | 'panel';
  /** Absent for personal threads. */
  projectId?: string;
  /** What the user was looking at. Every new turn is about it. */
  defaultMoment?: MomentContext;
}

/** A file of the assistant that the next turn is about. */
export interface DocumentReference {
  id: string;
  title: string;
}

/** What the next turn takes along, beside the text. */
export interface TurnInput {
  attachments: File[];
  moments: MomentContext[];
  document?: DocumentReference;
  /** The name of the skill that the turn asks for. */
  skill?: string;
}

export const noInput: TurnInput = { attachments: [], moments: [] };

/** What is under way beside the answers, by the key of the thread. */
export interface ThreadActivity {
  /** Turns that are being made ready, each with what stops it. */
  preparing: Record<string, AbortController>;
  /** Threads that are being saved as moments. */
  exporting: Record<string, boolean>;
  /** Under which the service may have saved a thread already, though its answer was lost. By the id of the thread. */
  exportKeys: Record<string, string>;
}

/** Where a turn comes from that the user has not written. */
export interface TurnTask {
  /** What it is about, in place of what the user has added. */
  moments?: MomentContext[];
  /** The conversation starter that was chosen. */
  starterId?: string;
}

export interface Sending {
  submit: (text: string, task?: TurnTask) => Promise<void>;
  stop: () => void;
}

/** What the parts of one chat page share. The objects in it stay the same while the page stays. */
export interface ChatWorkspace {
  place: ChatPlace;
  input: StoreApi<TurnInput>;
  activity: StoreApi<ThreadActivity>;
  sending: Sending;
  /** Where the user writes. */
  field: RefObject<HTMLTextAreaElement | null>;
}
