/*
 * Renders a navigation list with one button for each section and a toggle that folds the list. The
 * fold state belongs to the caller, while `useActiveSection` supplies the highlighted id and the
 * function that goes to a section. Each click passes a section id to that function.
 */
import { useTranslation } from '#i18n/texts.ts';
import type { SummarySection } from '#models/summary/records.ts';
import { cn } from '#ui/base/cn.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { PanelLeftCloseIcon, PanelLeftOpenIcon } from '#ui/icons/icons.ts';
import { SectionTitle } from './SectionTitle.tsx';
import { sectionTitleText } from './sectionTitleText.ts';
import { useActiveSection } from './useActiveSection.ts';

/**
 * Passed in from outside, so the card can use its own state or that of its caller, and can adapt
 * its layout to `collapsed`.
 */
export interface TableOfContentsControl {
  collapsed: boolean;
  onToggle: () => void;
}

interface SummaryTableOfContentsProps extends TableOfContentsControl {
  sections: readonly SummarySection[];
}

/** Lists the sections of a summary, and highlights the section that is being read. */
export function SummaryTableOfContents({
  sections,
  collapsed,
  onToggle,
}: SummaryTableOfContentsProps) {
  const { t } = useTranslation();
  const [active, goTo] = useActiveSection(sections.map(({ id }) => id));
  const ToggleIcon = collapsed ? PanelLeftOpenIcon : PanelLeftCloseIcon;
  // When collapsed, the list leaves the DOM but the toggle stays, so it can be opened again. Only
  // the active entry gets `aria-current`; undefined omits the attribute.
  return (
    <nav className="vl-final-summary-toc" aria-label={t('detail.summaryTab')}>
      <IconButton
        className="vl-final-summary-toc__toggle vl-reach"
        aria-expanded={!collapsed}
        aria-label={t(collapsed ? 'detail.expandList' : 'common.collapse')}
        onClick={onToggle}
      >
        <ToggleIcon size={16} />
      </IconButton>
      {!collapsed && (
        <ol>
          {sections.map((section) => (
            <li key={section.id}>
              <button
                type="button"
                data-tooltip={sectionTitleText(section, t)}
                className={cn('vl-final-summary-toc__item', {
                  'is-active': section.id === active,
                })}
                aria-current={section.id === active ? 'location' : undefined}
                onClick={() => goTo(section.id)}
              >
                <SectionTitle section={section} />
              </button>
            </li>
          ))}
        </ol>
      )}
    </nav>
  );
}
