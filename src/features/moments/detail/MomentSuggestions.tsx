import '#base/unbuilt.ts';
import type { FunctionComponent } from 'react';
import type { EditableTranscriptSegment } from '../transcripts/editableTranscript.ts';

interface MomentSuggestionsProps {
  momentId: number;
  segments: readonly EditableTranscriptSegment[];
}

/** What the service suggests to do after a moment. */
export const MomentSuggestions: FunctionComponent<MomentSuggestionsProps> = () => null;
