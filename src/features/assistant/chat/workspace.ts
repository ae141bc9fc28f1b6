import type { RefObject } from 'react';
import type { ChatPlace } from './place.ts';
import type { Sending } from './send/sending.ts';

/** What the parts of one chat page share. The objects in it stay the same while the page stays. */
export interface ChatWorkspace {
  place: ChatPlace;
  sending: Sending;
  /** Where the user writes. */
  field: RefObject<HTMLTextAreaElement | null>;
}
