/*
 * Decides which editor a summary section gets. Sections of the kind `full_content` are built here,
 * as free Markdown or as an outline of groups. Other sections keep their default look, and the
 * editor reaches their content through a context. Both structured variants use
 * `StructuredSummaryEditor` and differ in the `project` function that applies the edits to the
 * template.
 */
import { type ReactNode, useContext } from 'react';
import type { SummarySection } from '#models/summary/records.ts';
import { SectionContentWrapperContext } from '../card/contexts.ts';
import { SummarySectionShell } from '../card/SummarySectionShell.tsx';
import { FullContentBody } from '../sections/FullContentBody.tsx';
import type { RenderContentText } from '../sections/renderContentText.ts';
import { EditableSummaryField } from '../text/EditableSummaryField.tsx';
import { applyTemplateTextEdits } from './applyTemplateTextEdits.ts';
import { EditableMarkdown } from './EditableMarkdown.tsx';
import { type SummaryEditing, SummaryEditingContext } from './editingContext.ts';
import { applyFullContentTextEdits } from './fullContentTemplates.ts';
import { StructuredSummaryEditor } from './StructuredSummaryEditor.tsx';

/**
 * Makes a title or an item of the outline editable by giving its path in the template. Group 1
 * without an item leads to `['fullContentTemplate', 'sections', 1, 'title']`, and its item 2 to
 * `['fullContentTemplate', 'sections', 1, 'items', 2, 'text']`. The check is for undefined because
 * item 0 is a valid index.
 */
const renderOutlineText: RenderContentText = ({ group, item, text, id }, content) => {
  const path = ['fullContentTemplate', 'sections', group];
  const field =
    item === undefined
      ? { path: [...path, 'title'], limit: 512, plain: true, id }
      : { path: [...path, 'items', item, 'text'], limit: 2048 };
  return (
    <EditableSummaryField {...field} text={text}>
      {content}
    </EditableSummaryField>
  );
};

/**
 * Without groups there are no separate texts to address by path, so the whole content is edited as
 * one Markdown text.
 */
function FullContent({
  editing,
  section,
}: {
  editing: SummaryEditing;
  section: SummarySection<'full_content'>;
}) {
  return (
    <SummarySectionShell section={section}>
      {section.groups.length === 0 ? (
        <EditableMarkdown editing={editing} section={section} />
      ) : (
        <StructuredSummaryEditor
          editing={editing}
          section={section}
          project={applyFullContentTextEdits}
        >
          <FullContentBody section={section} renderText={renderOutlineText} />
        </StructuredSummaryEditor>
      )}
    </SummarySectionShell>
  );
}

interface EditableSectionProps {
  section: SummarySection;
  /** Renders a section as it looks without editing. */
  renderDefault: (section: SummarySection) => ReactNode;
}

/** Shows a section of a summary whose texts can be edited in place. */
export function EditableSection({ section, renderDefault }: EditableSectionProps) {
  // Must be rendered within a provider of `SummaryEditingContext`. The `!` only satisfies the type
  // checker and checks nothing at run time.
  const editing = useContext(SummaryEditingContext)!;
  // Passed down instead of being put around the whole section, so that the reader of the context
  // decides which part of the section the editor encloses.
  const wrap = (content: ReactNode) => (
    <StructuredSummaryEditor editing={editing} section={section} project={applyTemplateTextEdits}>
      {content}
    </StructuredSummaryEditor>
  );
  if (section.kind === 'full_content') return <FullContent editing={editing} section={section} />;
  return (
    <SectionContentWrapperContext value={wrap}>
      {renderDefault(section)}
    </SectionContentWrapperContext>
  );
}
