/*
 * Turns recent topics, or preset topics when there are none, into a selectable list beside the
 * terms of the selected topic. The parent owns the selection and hears of clicks through
 * `onSelectTopic`; only the expanded state lives here. On each render the presets are resolved
 * first, because both the rows and the terms can come from them. The rows then decide which topic
 * is selected, and that topic decides which terms the cloud gets.
 */
import { useId, useState } from 'react';
import type {
  AttentionTopicPresetKeywords,
  RecentAttentionTopic,
} from '#features/profile/attention.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { NotebookPenIcon } from '#ui/icons/icons.ts';
import { DisclosureIcon } from '#ui/motion/DisclosureIcon.tsx';
import { PageSection } from '#ui/page/PageSection.tsx';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { AttentionBubbleCloud } from './AttentionBubbleCloud.tsx';
import { AttentionRows } from './AttentionRows.tsx';
import { attentionFocusRows, type AttentionTrend, termsOf } from './focusRows.ts';
import { loadPresetKeywords } from './presetKeywords.ts';
import './attention.css';

interface AttentionFocusCardProps {
  topics: readonly RecentAttentionTopic[];
  /** By default, the first topic is selected. */
  selectedTopic?: string;
  onSelectTopic: (topic: string) => void;
  sourceRecordCount?: number;
  activeDayCount?: number;
  /** The topics in which the user has declared an interest. */
  declaredTopics?: readonly string[];
  /** Invented trends for a demo page. */
  demoTrends?: Partial<Record<string, AttentionTrend>>;
  /** Example keywords for each topic. By default, they are loaded when they are needed. */
  presetTopics?: readonly AttentionTopicPresetKeywords[];
}

/**
 * Limit for the collapsed list. With 8 rows, 5 are shown and the button offers 3 more; with 5 or
 * fewer there is no button.
 */
const fewRows = 5;

/** Returns example keywords for topics that have no terms. If they can't be loaded, the page works without them. */
function usePresets(given: AttentionFocusCardProps['presetTopics'], isNeeded: boolean) {
  // The key is undefined if the caller passed presets or no topic lacks terms, because nothing has
  // to be loaded then.
  const { value } = useLoaded(!given && isNeeded ? 'presets' : undefined, loadPresetKeywords);
  // Falls back to an empty array while there is no value, so the code that derives rows and terms
  // needs no check for undefined.
  return given ?? value ?? [];
}

/** Shows the topics of the user's recent conversations, and the terms of the selected topic. */
export function AttentionFocusCard({
  topics,
  selectedTopic,
  onSelectTopic,
  sourceRecordCount,
  activeDayCount = 0,
  declaredTopics,
  demoTrends,
  presetTopics,
}: AttentionFocusCardProps) {
  const { t } = useTranslation();
  const cloudId = useId();
  const [isExpanded, setExpanded] = useState(false);
  // Without topics, the presets supply the rows themselves. With topics, a single one without
  // terms is enough to need them.
  const presets = usePresets(
    presetTopics,
    topics.length === 0 || topics.some(({ terms }) => terms.length === 0),
  );
  const rows = attentionFocusRows(topics, presets, declaredTopics, demoTrends);
  // A missing or unknown `selectedTopic` falls back to the first row, without a call to
  // `onSelectTopic`. The result is undefined only if there are no rows.
  const selected = rows.find(({ id }) => id === selectedTopic) ?? rows[0];
  const { terms, areExamples } = termsOf(selected?.id, topics, presets);
  const axis = { id: selected?.id ?? 'empty', name: selected?.name ?? '', terms };

  // The order of the checks matters: demo data wins over everything else, and the later cases can
  // rely on at least one topic.
  function sourceLine() {
    if (demoTrends) return t('profile.attentionFocus.demoSource');
    if (topics.length === 0) return t('profile.attentionEmpty');
    // A share above 0 with 0 source records can't come from records. If the count is undefined,
    // this is false and the general source text follows.
    const areDeclared =
      sourceRecordCount === 0 && topics.some(({ share_percent }) => share_percent > 0);
    if (areDeclared) return t('profile.attentionInitial');
    if (sourceRecordCount === undefined) return t('profile.attentionFocus.source');
    return t('profile.attentionSource', { records: sourceRecordCount, days: activeDayCount });
  }
  // One topic with a rank change, even 0, turns the trend column on for the whole list.
  const hasTrends =
    demoTrends !== undefined || topics.some(({ rank_change }) => rank_change !== undefined);

  return (
    <PageSection
      title={t('profile.attentionTitle')}
      meta={topics.length > 0 && t(`profile.attentionFocus.${hasTrends ? 'shareTrend' : 'share'}`)}
    >
      {rows.length === 0 ? (
        <EmptyState compact icon={NotebookPenIcon} title={t('profile.attentionEmpty')} />
      ) : (
        <div className="vl-attention">
          <div className="grid content-start gap-2 pointer-coarse:gap-5">
            <AttentionRows
              rows={rows.slice(0, isExpanded ? undefined : fewRows)}
              selectedId={selected?.id}
              onSelect={onSelectTopic}
              cloudId={cloudId}
              hasTrends={hasTrends}
            />
            <div className="flex flex-wrap items-center gap-2 text-xs text-muted">
              <span>{sourceLine()}</span>
              {rows.length > fewRows && (
                <Button variant="link" size="sm" onClick={() => setExpanded(!isExpanded)}>
                  {isExpanded
                    ? t('profile.attentionFocus.collapse')
                    : t('profile.attentionFocus.more', { n: rows.length - fewRows })}
                  <DisclosureIcon open={isExpanded} />
                </Button>
              )}
            </div>
          </div>
          <section id={cloudId} className="grid content-start gap-3">
            <h3 className="text-sm font-semibold">{axis.name}</h3>
            <AttentionBubbleCloud key={axis.id} axis={axis} canvasHeight={300} />
            {areExamples && (
              <p className="text-xs text-muted">
                <b className="font-medium">{t('profile.attentionExampleTitle')}</b>
                <br />
                {t('profileCold.presetFoot')}
              </p>
            )}
          </section>
        </div>
      )}
    </PageSection>
  );
}
