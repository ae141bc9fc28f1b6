import { type MouseEvent, type ReactNode, useContext, useState } from 'react';
import { Link } from 'react-router';
import { anchorsOfSource } from '#features/moments/playback/transcriptAnchor.ts';
import { formatClock } from '#texts/formatClock.ts';
import { type Translate, useTranslation } from '#texts/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { IconButton } from '#ui/base/IconButton.tsx';
import { Popover } from '#ui/base/Popover.tsx';
import { useToneClass } from '#ui/environment/personTones.ts';
import { speakerLabel } from '#ui/environment/speakerLabel.ts';
import { CornerDownRightIcon, QuoteIcon } from '#ui/icons/icons.ts';
import type { EvidenceSource } from '../model/records.ts';
import { AnnotatedMarkdown } from '../text/AnnotatedMarkdown.tsx';
import { SpeakerAvatar } from '../text/SpeakerAvatar.tsx';
import { SourceJumpContext, SourceResolverContext } from './sourceJump.ts';

function locationOf({ locator }: EvidenceSource, t: Translate): string | undefined {
  if (locator?.kind === 'transcript')
    return t('summary.recordingEvidence', { time: formatClock(locator.start_ms / 1000) });
  return locator && t('summary.textEvidence', { offset: locator.start_offset });
}

interface EvidencePopoverProps {
  sources: readonly EvidenceSource[];
  /** One for each source, in place of what its locator tells. */
  locationLabels?: readonly string[];
  /** Pages of the application that show the sources; an empty one leads nowhere. */
  sourceLinks?: readonly string[];
  /** Where those pages lead back to. */
  returnTo?: string;
  /** Leads to a source; otherwise the page around knows the way. */
  onJumpSource?: (index: number, origin: HTMLElement) => void;
  textFormat?: 'plain' | 'markdown';
}

/** Shows the words that a statement rests on, and leads to them. */
export function EvidencePopover({
  sources,
  locationLabels,
  sourceLinks,
  returnTo,
  onJumpSource,
  textFormat = 'plain',
}: EvidencePopoverProps) {
  const { t } = useTranslation();
  const [open, setOpen] = useState(false);
  const jump = useContext(SourceJumpContext);
  const resolve = useContext(SourceResolverContext);
  const shown = sources.map((source) => resolve?.(source) ?? source);
  const speakers = shown.map(({ speaker }) => speakerLabel(speaker) || t('common.speakerUnknown'));
  const toneClass = useToneClass(speakers);
  if (sources.length === 0) return null;
  const label = t('summary.viewEvidence', { n: sources.length });

  function actionOf(source: EvidenceSource, index: number): ReactNode {
    const link = sourceLinks?.[index];
    const look = { variant: 'ghost', size: 'icon-sm', className: 'ml-auto' } as const;
    if (link) {
      return (
        <Button {...look} asChild tooltip={label}>
          <Link to={link} state={returnTo && { returnTo }} aria-label={label}>
            <CornerDownRightIcon size={14} />
          </Link>
        </Button>
      );
    }
    const anchors = anchorsOfSource(source);
    if (!onJumpSource && !(jump && anchors.length > 0)) return null;
    const go = ({ currentTarget }: MouseEvent<HTMLElement>) => {
      setOpen(false);
      if (onJumpSource) onJumpSource(index, currentTarget);
      else jump?.(anchors, currentTarget);
    };
    return (
      <Button {...look} aria-label={t('summary.jumpToTranscript')} onClick={go}>
        <CornerDownRightIcon size={14} />
      </Button>
    );
  }

  return (
    <Popover.Root open={open} onOpenChange={setOpen}>
      <Popover.Trigger asChild>
        <IconButton
          className="vl-reach mt-1 text-faint transition-colors hover:text-accent"
          aria-label={label}
        >
          <QuoteIcon size={13} />
        </IconButton>
      </Popover.Trigger>
      <Popover.Content
        align="end"
        sideOffset={6}
        aria-label={label}
        className="max-h-80 w-80 max-w-[calc(100vw-24px)] overflow-y-auto p-4"
      >
        <p className="mb-3 text-xs font-medium text-muted">{label}</p>
        <ul className="grid gap-4">
          {shown.map((source, index) => {
            const location = locationLabels ? locationLabels[index] : locationOf(source, t);
            return (
              <li key={index}>
                <div className="flex items-center gap-2">
                  <span className={toneClass(speakers[index]!)}>
                    <SpeakerAvatar name={speakers[index]!} />
                  </span>
                  <span className="min-w-0 truncate text-sm font-medium" title={speakers[index]}>
                    {speakers[index]}
                  </span>
                  {location && (
                    <span className="shrink-0 text-xs text-faint tabular-nums">{location}</span>
                  )}
                  {actionOf(source, index)}
                </div>
                <div className="mt-1 text-sm wrap-anywhere whitespace-pre-line">
                  {textFormat === 'markdown' && source.text ? (
                    <AnnotatedMarkdown text={source.text} />
                  ) : (
                    source.text || t('summary.genericEvidence')
                  )}
                </div>
              </li>
            );
          })}
        </ul>
      </Popover.Content>
    </Popover.Root>
  );
}
