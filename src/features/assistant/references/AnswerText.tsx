import { memo, type ReactNode, useDeferredValue, useMemo } from 'react';
import { MarkdownDocument } from '#ui/markdown/MarkdownDocument.tsx';
import '#ui/markdown/markdown.css';
import type { ChatMessageView } from '../chat/sessionState.ts';
import { AnswerAnchor, AnswerLinksContext } from './AnswerAnchor.tsx';
import { answerParts } from './answerParts.ts';
import { citationMarkers } from './citationMarkers.ts';
import { answerDisplayText } from './displayText.ts';
import './references.css';

interface AnswerTextProps {
  message: Pick<ChatMessageView, 'text' | 'pending' | 'references' | 'artifacts'>;
  /** It stands in a thread of the workspace, where sources open beside it. */
  thread?: boolean;
  onOpenReference: (index: number) => void;
}

/** An answer of the assistant. Its numbers lead to what it cites, its links to what it made. */
export function AnswerText({ message, thread = false, onOpenReference }: AnswerTextProps) {
  const { references, artifacts, pending = false } = message;
  // A long answer that grows must not hold up what the user types meanwhile.
  const text = useDeferredValue(message.text);
  const parts = answerParts(text);
  const links = useMemo(
    () => ({ references, artifacts, thread, onOpenReference }),
    [references, artifacts, thread, onOpenReference],
  );
  return (
    <AnswerLinksContext value={links}>
      <div className="vl-u2-md vl-u2-md--static vl-chat-answer">
        <div className="vl-u2-md__doc">
          {parts.map((part, index) => {
            const mayCite = part.includes('[');
            return (
              <AnswerPart
                key={index}
                text={part}
                pending={pending && (mayCite || index === parts.length - 1)}
                isEnd={pending && index === parts.length - 1}
                citationCount={mayCite && !pending ? (references?.length ?? 0) : 0}
              />
            );
          })}
        </div>
      </div>
    </AnswerLinksContext>
  );
}

interface AnswerPartProps {
  text: string;
  pending: boolean;
  isEnd: boolean;
  citationCount: number;
}

const ownComponents = { a: AnswerAnchor };

/** Draws anew only when it has changed itself. */
const AnswerPart = memo(function AnswerPart({
  text,
  citationCount: count,
  ...progress
}: AnswerPartProps): ReactNode {
  return (
    <MarkdownDocument
      markdown={answerDisplayText(text, progress)}
      furtherPlugins={[[citationMarkers, { count }]]}
      ownComponents={ownComponents}
    />
  );
});
