/*
 * Offers the summary lengths as radio buttons and shows a sample summary in the selected one. The
 * component is controlled: a click only calls `onChange`, and the preview follows once the parent
 * passes the new level back as `value`. The samples are built up front and stacked in one grid
 * cell, so a switch changes which one is visible and not what is rendered.
 */
import { useState } from 'react';
import { SampleSummaryCard } from '#features/summary/card/SampleSummaryCard.tsx';
import { buildSummaryStyleDemo } from '#features/summary/summaryStyleDemo.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { SummaryDetailLevel } from '#models/summary/detailLevel.ts';
import type { SummaryDocument } from '#models/summary/records.ts';
import { cn } from '#ui/base/cn.ts';

/**
 * Sets the order of the buttons and of the samples. The preview finds the level of a sample by its
 * index in this list.
 */
const levels: readonly SummaryDetailLevel[] = ['concise', 'standard', 'detailed'];

/**
 * Returns the sample summary for a level. All three samples are on the page at once, so the ids of their sections begin
 * with the level.
 */
function sampleSummary(level: SummaryDetailLevel): SummaryDocument {
  const sample = buildSummaryStyleDemo(level);
  // Copies each section instead of changing the one from the demo builder. A section with the id
  // "a" becomes "concise-a" in the concise sample and "detailed-a" in the detailed one.
  const sections = sample.sections.map((section) => ({ ...section, id: `${level}-${section.id}` }));
  return { ...sample, sections };
}

interface SummaryDetailPickerProps {
  value: SummaryDetailLevel;
  onChange: (level: SummaryDetailLevel) => void;
}

/** Lets the user choose the length of summaries, with a sample for each length. */
export function SummaryDetailPicker({ value, onChange }: SummaryDetailPickerProps) {
  const { t } = useTranslation();
  // Built once per mount, so choosing another level doesn't build the samples again.
  const [samples] = useState(() => levels.map(sampleSummary));

  return (
    <div className="grid gap-4">
      <fieldset className="vl-segmented grid-cols-3">
        <legend className="sr-only">{t('record.summaryDetail.label')}</legend>
        {levels.map((level) => (
          <label
            key={level}
            className="vl-segmented__tab cursor-pointer has-checked:bg-raised has-checked:text-ink has-checked:shadow-sm has-focus-visible:outline-2 has-focus-visible:outline-focus"
          >
            <input
              type="radio"
              name="summary-detail-level"
              className="sr-only"
              checked={level === value}
              onChange={() => onChange(level)}
            />
            {t(`record.summaryDetail.${level}`)}
          </label>
        ))}
      </fieldset>
      <section className="rounded-lg bg-surface p-4">
        <h3 className="mb-1 text-xs font-medium text-muted">
          {t('onboard.summaryStyle.sourceLabel')}
        </h3>
        <p className="whitespace-pre-line">{t('onboard.summaryStyle.source')}</p>
      </section>
      <section aria-live="polite" aria-atomic className="grid gap-3">
        <header>
          <p className="text-xs font-medium text-muted">
            {t('onboard.summaryStyle.previewLabel', {
              style: t(`record.summaryDetail.${value}`),
            })}
          </p>
          <p>{t('onboard.summaryStyle.intro')}</p>
        </header>
        <div className="grid">
          {samples.map((sample, index) => {
            // With 'standard' selected, index 1 is active and the samples at 0 and 2 are hidden.
            // Hidden samples still take up space, so the cell stays as tall as the tallest sample
            // and the layout doesn't jump on a switch. `inert` and `aria-hidden` keep them away
            // from the keyboard and from screen readers. The document ids serve as React keys
            // here, so they must differ between the levels.
            const active = levels[index] === value;
            return (
              <div
                key={sample.document_id}
                inert={!active}
                aria-hidden={!active}
                className={cn('col-start-1 row-start-1', !active && 'invisible')}
              >
                <SampleSummaryCard document={sample} maxColumns={3} />
              </div>
            );
          })}
        </div>
      </section>
    </div>
  );
}
