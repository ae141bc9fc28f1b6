/*
 * Keeps an editable summary in the state of one component. The state holds the unparsed templates,
 * and the document on the screen is parsed from them again whenever a template or the speaker's
 * name changes. Saving a section replaces one template and raises the revision, while renaming the
 * speaker changes only the name that goes into the speaker map. The edits last as long as the
 * component stays mounted.
 */
import { useCallback, useMemo, useState } from 'react';
import { type RenameSpeaker, SpeakerRenameContext } from '#features/summary/card/contexts.ts';
import { SummaryDocumentCard } from '#features/summary/card/SummaryDocumentCard.tsx';
import { parseSummaryDocumentReply } from '#features/summary/documents/documentReply.ts';
import { SummarySectionEditHost } from '#features/summary/edit/SummarySectionEditHost.tsx';
import type { SaveTemplate } from '#features/summary/edit/writtenSection.ts';
import type { SummarySection } from '#models/summary/records.ts';

/**
 * The speakers template, the speaker map and the rename check must all use this id, or a new name
 * would not reach the speaker.
 */
const presenterId = 'demo-presenter';
const presenter = '主讲人';

const speakersTemplate = {
  templateId: 'reading-speakers',
  title: '发言人',
  revision: '1',
  speakersTemplate: {
    speakers: [
      {
        speaker: { speakerId: presenterId, displayName: presenter },
        summary: 'AI 扩大了探索的范围，信息层级和最终体验仍由设计师判断。',
        keyPoints: ['从具体问题出发。', '通过参考、探索与评审逐步收敛。'],
      },
    ],
  },
};

type Template = SummarySection['template_json'];

/**
 * The templates and their revision change together in one update, so a document is never built
 * from new templates with an old revision.
 */
interface Stored {
  templates: readonly Template[];
  revision: number;
}

/** Returns the summary with the speaker's current name. */
const documentOf = ({ templates, revision }: Stored, name: string) =>
  parseSummaryDocumentReply({
    document: { documentId: 'demo-reading', revision: `${revision}`, templates },
    speakerMap: { speakers: [{ speakerId: presenterId, displayName: name }] },
  });

/** Shows a summary whose text and speaker name can be edited. The edits are not sent to the service. */
export function ReadingSpeakersEditor({ sections }: { sections: readonly SummarySection[] }) {
  // The initial function runs only on mount, so a later change of `sections` does not replace the
  // edits. The speakers template goes last, after the given sections.
  const [stored, store] = useState<Stored>(() => ({
    templates: [...sections.map(({ template_json }) => template_json), speakersTemplate],
    revision: 1,
  }));
  // The name is kept apart from the templates. A rename therefore leaves the stored templates and
  // the revision as they are.
  const [name, setName] = useState(presenter);
  const [isOpen, setOpen] = useState(false);
  // Typing or opening the editor does not need a new parse: the document object stays the same
  // until the templates or the name change.
  const document = useMemo(() => documentOf(stored, name), [stored, name]);

  const save: SaveTemplate = async ({ template_id, template, expected_document_revision }) => {
    // The new revision comes from the one the editor expected: an edit of revision 1 is stored as
    // revision 2, both on the template and on the document.
    const revision = expected_document_revision + 1;
    const saved: Template = { ...(template as Template), revision: `${revision}` };
    // The updater starts from the latest templates, so a save does not undo another one made since
    // this render. The order of the sections stays the same.
    store(({ templates }) => ({
      templates: templates.map((each) => (each.templateId === template_id ? saved : each)),
      revision,
    }));
    // The reply is parsed from the saved template alone, which is why the first section is the one
    // that was edited.
    return { template: documentOf({ templates: [saved], revision }, name).sections[0]! };
  };

  // The empty dependency list keeps this function the same between renders, so the context value
  // does not change when the summary does. That works because a state setter is stable.
  const renameOf = useCallback((speakerId: string): RenameSpeaker | undefined => {
    // Speakers other than the sample presenter get no rename function.
    if (speakerId !== presenterId) return undefined;
    return async (next) => {
      setName(next);
      return true;
    };
  }, []);

  return (
    <SpeakerRenameContext value={renameOf}>
      <SummarySectionEditHost
        editable
        open={isOpen}
        document={document}
        save={save}
        onOpen={() => setOpen(true)}
        onClose={() => setOpen(false)}
      >
        <SummaryDocumentCard
          document={document}
          layout="single"
          showTableOfContents
          animateEntrance={false}
        />
      </SummarySectionEditHost>
    </SpeakerRenameContext>
  );
}
