import type { EditDescriptor } from '../card/contexts.ts';
import type { AnnotatedTexts } from '#models/summary/records.ts';
import { EditableSummaryField } from './EditableSummaryField.tsx';
import { InlineSummaryText } from './InlineSummaryText.tsx';
import './summaryText.css';

interface KeyPointListProps {
  points: readonly string[];
  /** Knows where the points name speakers. */
  owner: AnnotatedTexts;
  field?: string;
  /** Where the points stand in the section, when they can be edited in place. */
  editPath?: EditDescriptor['path'];
}

/** The short statements of a chapter or a speaker. */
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
