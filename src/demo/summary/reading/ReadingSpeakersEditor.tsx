import { useCallback, useMemo, useState } from 'react';
import { type RenameSpeaker, SpeakerRenameContext } from '#features/summary/card/contexts.ts';
import { SummaryDocumentCard } from '#features/summary/card/SummaryDocumentCard.tsx';
import { parseSummaryDocumentReply } from '#features/summary/documents/documentReply.ts';
import { SummarySectionEditHost } from '#features/summary/edit/SummarySectionEditHost.tsx';
import type { SaveTemplate } from '#features/summary/edit/templateSaver.ts';
import type { SummarySection } from '#records/summary/records.ts';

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

interface Stored {
  template: Record<string, unknown>;
  revision: number;
}

/** With the name that the speaker has now. */
const documentOf = ({ template, revision }: Stored, name: string) =>
  parseSummaryDocumentReply({
    document: { documentId: 'demo-reading', revision: `${revision}`, templates: [template] },
    speakerMap: { speakers: [{ speakerId: presenterId, displayName: name }] },
  });

/** A summary whose speaker can be renamed and described anew. What is saved stays in the page. */
export function ReadingSpeakersEditor({ sections }: { sections: readonly SummarySection[] }) {
  const [stored, store] = useState<Stored>({ template: speakersTemplate, revision: 1 });
  const [name, setName] = useState(presenter);
  const [isOpen, setOpen] = useState(false);

  const document = useMemo(() => {
    const parsed = documentOf(stored, name);
    return { ...parsed, sections: [...sections, ...parsed.sections] };
  }, [stored, name, sections]);

  const save: SaveTemplate = async ({ template, expected_document_revision }) => {
    const edited = template as Stored['template'];
    const saved = {
      template: { ...edited, revision: `${Number(edited.revision) + 1}` },
      revision: expected_document_revision + 1,
    };
    store(saved);
    return { template: documentOf(saved, name).sections[0]! };
  };

  const renameOf = useCallback((speakerId: string): RenameSpeaker | undefined => {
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
