import type { RefObject } from 'react';
import type { ChatPlace } from './place.ts';
import type { Sending } from './send/sending.ts';

/** The objects that all parts of a chat page share. */
export interface ChatWorkspace {
  place: ChatPlace;
  sending: Sending;
  /** The text field of the composer. */
  field: RefObject<HTMLTextAreaElement | null>;
}
