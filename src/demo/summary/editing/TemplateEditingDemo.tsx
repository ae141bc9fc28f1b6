/*
 * Keeps a sample document in state and lets one section at a time turn into a form. The card asks
 * `renderSection` for each section, the opener context sets which one is open, and `save` writes
 * the result back into the document. Nothing is requested from a server: the saved template goes
 * through the reply parser, so it reaches the card in the same shape as the sample.
 */
import { useState } from 'react';
import {
  type RenderSection,
  SectionEditOpenerContext,
  SectionRenderContext,
} from '#features/summary/card/contexts.ts';
import { SummaryDocumentCard } from '#features/summary/card/SummaryDocumentCard.tsx';
import { parseSummaryDocumentReply } from '#features/summary/documents/documentReply.ts';
import { SectionForm } from '#features/summary/edit/form/SectionForm.tsx';
import type { SaveTemplate } from '#features/summary/edit/writtenSection.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { ArrowLeftIcon } from '#ui/icons/icons.ts';
import { editingSampleDocument } from './editingSample.ts';

/** Shows a summary whose sections can be edited. The edits are not sent to the service. */
export function TemplateEditingDemo({ onBack }: { onBack: () => void }) {
  const { t } = useTranslation();
  const [document, setDocument] = useState(editingSampleDocument);
  // Undefined means that no form is open.
  const [openId, setOpenId] = useState<string>();

  // Wraps the one edited template in a reply with the next revision. From revision 1 it makes 2,
  // written as the string '2', the form that the sample data also uses.
  const save: SaveTemplate = async ({ template_id, template }) => {
    const revision = document.revision + 1;
    const [saved] = parseSummaryDocumentReply({
      document: {
        documentId: document.document_id,
        revision: `${revision}`,
        templates: [template],
      },
    }).sections;
    // The assertion relies on the parser returning a section for the single template given to it.
    const section = { ...saved!, origin: 'user_edited' } as const;
    // Replaces the section in its old place, so the order of the sections stays the same.
    setDocument((before) => ({
      ...before,
      revision,
      sections: before.sections.map((each) => (each.id === template_id ? section : each)),
    }));
    return { template: section };
  };

  // Only the open section gets a form; the others return undefined, which leaves them to the
  // default view.
  const renderSection: RenderSection = (section, renderDefault) =>
    section.id === openId ? (
      <SectionForm
        key={section.id}
        document={document}
        section={section}
        language=""
        readView={renderDefault()}
        onClose={async () => setOpenId(undefined)}
        save={save}
      />
    ) : undefined;

  // While a form is open the opener is null, so another section can't take its place before it
  // closes.
  return (
    <main className="mx-auto grid max-w-[760px] grid-cols-1 gap-6 px-(--vl-ui2-gutter) py-8">
      <h1 className="sr-only">{t('ui2.summaryTemplateEditing.title')}</h1>
      <div className="flex flex-wrap items-center gap-3">
        <Button variant="ghost" onClick={onBack}>
          <ArrowLeftIcon size={16} />
          {t('common.back')}
        </Button>
        <p className="text-sm text-muted">{t('ui2.summaryTemplateEditing.preview')}</p>
      </div>
      <SectionEditOpenerContext value={openId ? null : setOpenId}>
        <SectionRenderContext value={renderSection}>
          <SummaryDocumentCard document={document} layout="single" animateEntrance={false} />
        </SectionRenderContext>
      </SectionEditOpenerContext>
    </main>
  );
}
