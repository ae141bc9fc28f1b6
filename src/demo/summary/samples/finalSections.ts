/*
 * Turns sample templates into the sections of final summaries by sending them through
 * `parseSummaryDocumentReply`, so the samples have the form that this parser produces. The general
 * sections and the mind maps are parsed once, when the module loads, while the section with a
 * speaker mention is parsed on each call because it depends on a name. The general sections then
 * get a fixed review flag and origin, whatever the parser returned for them. The mind maps differ
 * in depth, and some of their nodes have content besides a title, in places with a line break.
 */
import { parseSummaryDocumentReply } from '#features/summary/documents/documentReply.ts';
import type { SummarySection } from '#models/summary/records.ts';
import { sampleSections } from '../../components/summary/sampleSections.ts';
import {
  mentionText,
  runId,
  type SampleName,
  speakerMapMessageOf,
  firstMention,
} from './speaker.ts';

/** One section of each kind that a final summary can contain. */
export const finalSections: readonly SummarySection[] = parseSummaryDocumentReply({
  document: { documentId: 'demo', revision: '1', templates: sampleSections },
}).sections.map((section) => ({ ...section, needs_review: false, origin: 'generated' }));

/**
 * These values mark the place of the mention within `mentionText`, so they hold only for exactly
 * that text. `mentionSectionFor` passes the same text and range for every name and changes only
 * the speaker map. The offset and the length go into the message as strings. The message contains
 * one template, and the function takes the first section of the result.
 */
const { startOffset, length, speakerId } = firstMention;

/** Returns a section whose text refers to the speaker by their current name. */
export const mentionSectionFor = (name: SampleName): SummarySection =>
  parseSummaryDocumentReply({
    document: {
      documentId: runId,
      revision: '1',
      templates: [
        {
          templateId: 'full',
          title: '结构化正文 · 人名引用',
          fullContentTemplate: {
            fullContent: mentionText,
            annotatedFullContent: {
              text: mentionText,
              speakerMentions: [
                { speakerId, range: { startOffset: `${startOffset}`, length: `${length}` } },
              ],
            },
          },
        },
      ],
    },
    speakerMap: speakerMapMessageOf(name),
  }).sections[0]!;

/** Sample sections with mind maps. */
export const mindmapSections: readonly SummarySection[] = parseSummaryDocumentReply({
  document: {
    documentId: 'demo-mindmap',
    revision: '1',
    templates: [
      {
        templateId: 'reading',
        title: '阅读体验',
        mindmapTemplate: {
          root: {
            title: '让纪要好读',
            children: [
              {
                title: '信息层级',
                content: '标题说结论，\n正文说理由',
                children: [
                  { title: '标题', children: [{ title: '一句话' }, { title: '不带编号' }] },
                  { title: '正文', children: [{ title: '折叠长文' }] },
                ],
              },
              { title: '引用定位', children: [{ title: '跳到原文' }, { title: '高亮片刻' }] },
              { title: '窄屏', content: '一列读完' },
            ],
          },
        },
      },
      {
        templateId: 'launch',
        title: '上线准备',
        mindmapTemplate: {
          root: {
            title: '周三上线',
            content: '先开放给十分之一的用户，\n再看一天的数据。',
            children: [
              {
                title: '技术',
                children: [
                  { title: '连接池', content: '上限调回 64' },
                  {
                    title: '回滚',
                    children: [{ title: '脚本' }, { title: '演练', content: '周二下午' }],
                  },
                ],
              },
              { title: '沟通', children: [{ title: '公告' }, { title: '客服话术' }] },
            ],
          },
        },
      },
    ],
  },
}).sections;
