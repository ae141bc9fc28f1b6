/*
 * Frames a section with a header and with content that folds below it. The fold state lives here
 * and reaches the header as `open` and `onToggle`, so each section starts open and folds on its
 * own. Two contexts add extras: one wraps the content, the other supplies the function behind the
 * edit button.
 */
import { type ReactNode, useContext, useId, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import type { SummarySection, SummarySectionKind } from '#models/summary/records.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { Spinner } from '#ui/base/Spinner.tsx';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { PencilIcon } from '#ui/icons/icons.ts';
import { SkinSlot } from '#ui/slots/SkinSlot.tsx';
import { SectionContentWrapperContext, SectionEditOpenerContext } from './contexts.ts';
import { sectionIcons } from './sectionIcons.ts';
import { SectionTitle } from './SectionTitle.tsx';
import { sectionTitleText } from './sectionTitleText.ts';
import { SummarySectionHeader } from './SummarySectionHeader.tsx';
import './summaryCard.css';

interface SummarySectionShellProps {
  section: SummarySection;
  /** Number of items in the section. */
  count?: ReactNode;
  children: ReactNode;
}

export function KindIcon({ kind }: { kind: SummarySectionKind }) {
  const Icon = sectionIcons[kind];
  const icon = <Icon size={15} />;
  return (
    <SkinSlot name="summary.icon" kind={kind} tone="vl-final-summary-heading-icon" fallback={icon}>
      {icon}
    </SkinSlot>
  );
}

function Status({ origin, needs_review }: SummarySection) {
  const { t } = useTranslation();
  const isEdited = origin === 'user_edited';
  // Returning null avoids an empty span in the header. Both labels can appear together.
  if (!isEdited && !needs_review) return null;
  return (
    <span className="vl-final-summary-section-status">
      {isEdited && <span>{t('summary.edited')}</span>}
      {needs_review && <span className="text-warn">{t('summary.needsReview')}</span>}
    </span>
  );
}

/** The form opens at once, unless its code has to load or a text has to be saved first. */
const quietMs = 200;

function EditButton({ section }: { section: SummarySection }) {
  const { t } = useTranslation();
  const openEditor = useContext(SectionEditOpenerContext);
  const [isOpening, run] = useOneAtATime(quietMs);
  // Without a provider there is no editor to open, and a section without `template_json` or of
  // unknown kind has no form. The check follows the hooks, because React needs them to run in the
  // same order on each render.
  if (!openEditor || !section.template_json || section.kind === 'unknown') return null;
  // `openEditor` may return a promise or nothing; the async wrapper gives `run` a promise in both
  // cases.
  return (
    <IconButton
      data-vl-export-hide=""
      className="vl-final-summary-section-edit vl-reach"
      aria-label={t('ui2.summaryTemplateEditing.editSection', {
        title: sectionTitleText(section, t),
      })}
      aria-busy={isOpening || undefined}
      onClick={() => void run(async () => openEditor(section.id))}
    >
      {isOpening ? <Spinner size={14} /> : <PencilIcon size={14} />}
    </IconButton>
  );
}

/** Shows the parts that all kinds of sections share: a header, and content that the user can fold. */
export function SummarySectionShell({ section, count, children }: SummarySectionShellProps) {
  const [collapsed, setCollapsed] = useState(false);
  const wrap = useContext(SectionContentWrapperContext);
  // Links the header's `aria-controls` to the content. Unlike the section's own id, it stays
  // unique if two cards show the same section.
  const contentId = useId();
  const content = <div className="vl-final-summary-section-parts">{children}</div>;
  // Folded content is only hidden, not unmounted, so its state survives and the id in
  // `aria-controls` still exists. A count of 0 is shown, since only undefined leaves it out.
  return (
    <section className="vl-final-summary-shell" data-summary-kind={section.kind}>
      <SummarySectionHeader
        icon={<KindIcon kind={section.kind} />}
        title={<SectionTitle section={section} />}
        details={
          <>
            {count !== undefined && <span className="vl-final-summary-section-count">{count}</span>}
            <Status {...section} />
          </>
        }
        contentId={contentId}
        open={!collapsed}
        onToggle={() => setCollapsed(!collapsed)}
      >
        <EditButton section={section} />
      </SummarySectionHeader>
      <div id={contentId} className="vl-final-summary-section-content" hidden={collapsed}>
        {wrap ? wrap(content) : content}
      </div>
    </section>
  );
}
