import { useContext } from 'react';
import { Link } from 'react-router';
import { formatClock } from '#i18n/formatClock.ts';
import { useTranslation, type Translate } from '#i18n/texts.ts';
import type { EvidenceSource } from '#models/summary/records.ts';
import type { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';
import { useToneClass } from '#ui/environment/personTones.ts';
import { speakerLabel } from '#ui/environment/speakerLabel.ts';
import { CornerDownRightIcon } from '#ui/icons/icons.ts';
import { anchorsOfSource } from '#ui/textAnchors/transcriptAnchor.ts';
import { ClampedMarkdown } from '../text/ClampedMarkdown.tsx';
import { SpeakerAvatar } from '../text/SpeakerAvatar.tsx';
import { SourceJumpContext } from './sourceJump.ts';
import { useResolvedSources } from './useResolvedSources.ts';

/** Whether the source is a line of a written note. Unlike speech, such a line has no duration. */
const isWritten = ({ speaker, locator }: EvidenceSource): boolean =>
  !speaker && locator?.kind === 'transcript' && locator.duration_ms === 0;

/**
 * Returns a label with the position of the evidence: its time in the recording, or its offset in a text. Undefined for
 * a written note.
 */
function evidenceLocationLabel(source: EvidenceSource, t: Translate): string | undefined {
  const { locator } = source;
  if (isWritten(source)) return undefined;
  if (locator?.kind === 'transcript')
    return t('summary.recordingEvidence', { time: formatClock(locator.start_ms / 1000) });
  return locator && t('summary.textEvidence', { offset: locator.start_offset });
}

export interface EvidenceLinesProps {
  sources: readonly EvidenceSource[];
  /** A label for each source. By default, the label shows the source's position. */
  locationLabels?: readonly string[];
  /** Address of a page for each source. Empty for a source without a page. */
  sourceLinks?: readonly string[];
  /** Where the back button on a source's page leads. */
  returnTo?: typeof appRoutes.profile;
  /** Shows a source. Without this function, `SourceJumpContext` is used. */
  onJumpSource?: (index: number) => void;
  textFormat?: 'plain' | 'markdown';
  /** Called when the user opens a source. */
  onLeave: () => void;
}

const look = { variant: 'ghost', size: 'icon-sm', className: 'ml-auto' } as const;

/** Lists the evidence of a statement, each line with its speaker and a button that leads to the source. */
export function EvidenceLines({
  sources,
  locationLabels,
  sourceLinks,
  returnTo,
  onJumpSource,
  textFormat = 'plain',
  onLeave,
}: EvidenceLinesProps) {
  const { t } = useTranslation();
  const jump = useContext(SourceJumpContext);
  const shown = useResolvedSources(sources);
  const speakers = shown.map(({ speaker }) => speakerLabel(speaker) || t('common.speakerUnknown'));
  const toneOf = useToneClass(speakers);

  function sourceButton(source: EvidenceSource, index: number) {
    const link = sourceLinks?.[index];
    if (link) {
      const label = t('suggestions.viewEvidence');
      return (
        <Button {...look} asChild tooltip={label}>
          <Link to={link} state={returnTo && { returnTo }} aria-label={label} onClick={onLeave}>
            <CornerDownRightIcon size={14} />
          </Link>
        </Button>
      );
    }
    const anchors = anchorsOfSource(source);
    if (!onJumpSource && !(jump && anchors.length > 0)) return null;
    const go = () => {
      onLeave();
      if (onJumpSource) onJumpSource(index);
      else jump!(anchors);
    };
    return (
      <Button {...look} aria-label={t('summary.jumpToTranscript')} onClick={go}>
        <CornerDownRightIcon size={14} />
      </Button>
    );
  }

  return (
    <ul className="grid gap-4">
      {shown.map((source, index) => {
        const speaker = speakers[index]!;
        const location = locationLabels?.[index] ?? evidenceLocationLabel(source, t);
        return (
          <li key={index} className={cn('min-w-0', toneOf(speaker))}>
            <div className="flex items-center gap-2">
              {(source.speaker || (textFormat === 'plain' && !isWritten(source))) && (
                <>
                  <SpeakerAvatar name={speaker} />
                  <span className="min-w-0 truncate text-sm font-medium" data-tooltip={speaker}>
                    {speaker}
                  </span>
                </>
              )}
              {location && (
                <span className="shrink-0 text-xs text-faint tabular-nums">{location}</span>
              )}
              {sourceButton(source, index)}
            </div>
            <div className="mt-1 text-sm text-ink wrap-anywhere">
              {textFormat === 'markdown' && source.text ? (
                <ClampedMarkdown text={source.text} />
              ) : (
                <p className="whitespace-pre-line">{source.text || t('summary.genericEvidence')}</p>
              )}
            </div>
          </li>
        );
      })}
    </ul>
  );
}
