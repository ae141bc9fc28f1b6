import type { RefObject } from 'react';
import type { StoreApi } from 'zustand';
import type { ScrollFollow } from '#ui/list/useScrollFollow.ts';
import type { MomentContext } from './assistantTask.ts';

/** Where a chat page stands. */
export interface ChatPlace {
  /** In a panel, beside or over another page. */
  compact: boolean;
  /** In the workspace frame, whose sidebar lists the threads. */
  shell: boolean;
  /** Absent for personal threads. */
  projectId?: string;
  /** The thread that the address names, if any. */
  sessionId: string;
  /** The message that the address names, if any. */
  messageId: string;
  /** What the user was looking at. Every new turn is about it. */
  defaultMoment?: MomentContext;
}

/** A file of the assistant that the next turn is about. */
export interface DocumentReference {
  id: string;
  title: string;
}

/** What the user has prepared for the next turn. */
export interface TurnInput {
  /** Unsent texts, by the key of the thread. */
  drafts: Record<string, string>;
  attachments: File[];
  moments: MomentContext[];
  document?: DocumentReference;
  /** The name of the skill that the turn asks for. */
  skill?: string;
}

/** What is under way before and after the answers, by the key of the thread. */
export interface ThreadActivity {
  /** Turns that are being made ready, each with what stops it. */
  preparing: Record<string, AbortController>;
  /** Threads that are being saved as moments. */
  exporting: Record<string, true>;
}

export interface SessionRouting {
  /** Begins a thread in the project of the page. */
  begin: () => void;
  open: (key: string) => void;
}

export interface Sending {
  /** Sends the text with what the user has prepared, or with the moments of a task alone. */
  submit: (text: string, moments?: MomentContext[]) => Promise<void>;
  stop: () => void;
  /** Keeps the thread as a moment. */
  saveAsMoment: () => Promise<void>;
}

export interface ChatLayout {
  root: RefObject<HTMLDivElement | null>;
  column: RefObject<HTMLDivElement | null>;
  composer: RefObject<HTMLDivElement | null>;
  /** What scrolls the messages. */
  scroller: RefObject<HTMLElement | null>;
  draft: RefObject<HTMLTextAreaElement | null>;
  follow: ScrollFollow;
}

/** What the parts of one chat page share. It stays the same object while the page stays in its place. */
export interface ChatWorkspace {
  place: ChatPlace;
  routing: SessionRouting;
  input: StoreApi<TurnInput>;
  activity: StoreApi<ThreadActivity>;
  sending: Sending;
  layout: ChatLayout;
}
