import type { AnnotatedTexts } from '#models/summary/records.ts';
import type { EditDescriptor } from '../card/contexts.ts';
import { EditableSummaryField } from './EditableSummaryField.tsx';
import { InlineSummaryText } from './InlineSummaryText.tsx';
import './summaryText.css';

interface KeyPointListProps {
  points: readonly string[];
  /** The record that contains the points, and the positions of speaker names in them. */
  owner: AnnotatedTexts;
  field?: string;
  /** Path to the points in the section's JSON. Undefined if they can't be edited in place. */
  editPath?: EditDescriptor['path'];
}

/** Lists the key points of a chapter or speaker. */
export function KeyPointList({ points, owner, field = 'key_points', editPath }: KeyPointListProps) {
  if (points.length === 0) return null;
  return (
    <ul className="vl-summary-points">
      {points.map((point, index) => {
        const text = (
          <InlineSummaryText text={point} annotation={owner.speaker_text?.[`${field}/${index}`]} />
        );
        return (
          <li key={index}>
            {editPath ? (
              <EditableSummaryField path={[...editPath, index]} text={point} limit={2048}>
                {text}
              </EditableSummaryField>
            ) : (
              text
            )}
          </li>
        );
      })}
    </ul>
  );
}
