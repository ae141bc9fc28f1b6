import type { RefObject } from 'react';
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
  sending: Sending;
  /** Where the user writes. */
  field: RefObject<HTMLTextAreaElement | null>;
}
