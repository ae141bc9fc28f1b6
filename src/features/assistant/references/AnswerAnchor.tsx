/*
 * Turns the links in a rendered answer into controls that fit their targets. The surrounding
 * answer supplies its sources and a callback through AnswerLinksContext, because the Markdown
 * renderer passes an anchor only the properties of the link. AnswerAnchor lets answerLink classify
 * the address and renders one control for each kind. Moments are first offered to the pane beside
 * the thread, and the dialog or ordinary navigation follows if the pane doesn't take them.
 */
import { createContext, type ReactNode, useContext } from 'react';
import type { Components } from 'react-markdown';
import { Link } from 'react-router';
import { t, useTranslation } from '#i18n/texts.ts';
import { citationMomentReference } from '#routing/intents.ts';
import { appRoutes } from '#routing/paths.ts';
import { staysHere } from '#ui/environment/staysHere.ts';
import { MarkdownLink } from '#ui/markdown/MarkdownLink.tsx';
import { useArtifactPanelContext } from '../artifacts/artifactPanelContext.ts';
import { useArtifactDownload } from '../artifacts/useArtifactDownload.ts';
import type { ProfileChatArtifact, ProfileChatReference } from '../chat/records.ts';
import { type NewReviewItem, OpenBesideContext } from '../reviewPane.ts';
import { answerLink, type AnswerSources } from './answerLink.ts';
import { referenceTitle } from './referenceTitle.ts';

interface ArtifactLinkButtonProps {
  artifact: ProfileChatArtifact;
  children: ReactNode;
}

/** Opens a file that the assistant has written, or downloads the file where no panel can show it. */
function ArtifactLinkButton({ artifact, children }: ArtifactLinkButtonProps) {
  const panel = useArtifactPanelContext();
  // Hooks must run on every render, so the download is prepared even if a panel will open the
  // file.
  const { downloading, download } = useArtifactDownload(artifact);
  return (
    <button
      type="button"
      className="vl-chat-file-link"
      disabled={downloading}
      onClick={() => (panel ? panel.open(artifact) : void download())}
    >
      {children}
    </button>
  );
}

interface CitationButtonProps {
  number: number;
  reference: ProfileChatReference;
  onOpen: () => void;
}

/** Shows the number of a source, and opens the source at a click. */
function CitationButton({ number, reference, onOpen }: CitationButtonProps) {
  const { t } = useTranslation();
  return (
    <button
      type="button"
      data-tooltip={referenceTitle(reference)}
      className="vl-chat-citation"
      aria-haspopup="dialog"
      aria-label={t('chat.referenceNumber', { n: number })}
      onClick={onOpen}
    >
      {number}
    </button>
  );
}

interface AnswerLinks extends AnswerSources {
  onOpenReference: (index: number) => void;
}

/**
 * The default has no sources and a callback that does nothing, so an anchor can also render
 * outside an answer.
 */
export const AnswerLinksContext = createContext<AnswerLinks>({
  onOpenReference: () => undefined,
});

/** Returns the cited part of a moment. Undefined if the source isn't a moment. */
function citedMoment(reference: ProfileChatReference): NewReviewItem | undefined {
  // The result is undefined for other sources. An empty title is replaced by the general word for
  // a moment, hence || and not ??.
  const moment = citationMomentReference(reference);
  return moment && { ...moment, title: moment.title || t('ui2.shell.review.kinds.moment') };
}

/** Renders a link in an answer as a citation, a file, a moment or an ordinary link. */
export const AnswerAnchor: NonNullable<Exclude<Components['a'], string>> = ({
  href = '',
  title,
  children,
}): ReactNode => {
  // Without the callback, the rest of the context is just the sources that answerLink expects.
  const { onOpenReference, ...sources } = useContext(AnswerLinksContext);
  const openBeside = useContext(OpenBesideContext);
  // Tells the caller whether the pane took the moment, so that the caller can fall back if it
  // didn't.
  function openMomentBeside(reference: ProfileChatReference): boolean {
    const moment = citedMoment(reference);
    return moment !== undefined && openBeside(moment);
  }
  const link = answerLink(href, sources);
  switch (link.kind) {
    case 'citation': {
      const { index } = link;
      // The assertions rely on answerLink to report a citation only for an index that exists in
      // the references.
      const reference = sources.references![index]!;
      return (
        <CitationButton
          number={index + 1}
          reference={reference}
          onOpen={() => {
            // The callback takes the index from zero, while the button shows it from one: index 0
            // appears as 1.
            if (!openMomentBeside(reference)) onOpenReference(index);
          }}
        />
      );
    }
    case 'artifact':
      return <ArtifactLinkButton artifact={link.artifact}>{children}</ArtifactLinkButton>;
    case 'moment':
      return (
        <Link
          to={appRoutes.moment(link.reference.external_id)}
          onClick={(event) => {
            // The check of the event comes first, so a click meant for a new tab never opens the
            // pane. The default is prevented only after the pane took the moment; otherwise the
            // router follows the link as usual.
            if (staysHere(event) && openMomentBeside(link.reference)) event.preventDefault();
          }}
        >
          {children}
        </Link>
      );
    case 'address':
      return (
        <MarkdownLink href={href} title={title}>
          {children}
        </MarkdownLink>
      );
    // The text stays, but without a link.
    default:
      return children;
  }
};
