import { formatDate } from '#i18n/dates.ts';
import { profileReferencePath } from '#models/evidence/profileReferencePath.ts';
import type { appRoutes } from '#routing/paths.ts';
import { EvidencePopover } from './EvidencePopover.tsx';

export type Reference = Parameters<typeof profileReferencePath>[0] & {
  quote?: string;
  occurred_at?: string;
};

interface ReferenceEvidenceProps {
  evidence: readonly Reference[];
  /** Where the back button on the cited pages leads. */
  returnTo?: typeof appRoutes.profile;
}

/** Shows a button that opens the evidence for something that the service has learned about the user. */
export function ReferenceEvidence({ evidence, returnTo }: ReferenceEvidenceProps) {
  const cited = evidence
    .map((each) => ({
      text: each.quote ?? '',
      link: profileReferencePath(each, each.quote) ?? '',
      date: formatDate(each.occurred_at),
    }))
    .filter(({ text, link }) => text || link);
  if (cited.length === 0) return null;
  return (
    <div className="vl-evidence-inline">
      <EvidencePopover
        sources={cited.map(({ text }) => ({ text, speaker: '' }))}
        locationLabels={cited.map(({ date }) => date)}
        sourceLinks={cited.map(({ link }) => link)}
        returnTo={returnTo}
        constrainToContainer={false}
        textFormat="markdown"
      />
    </div>
  );
}
