import type { DescMessage } from '@bufbuild/protobuf';
import type { SpeakerNameMap } from '#models/speakers/speakerNames.ts';
import {
  type TableTemplate,
  TableTemplateSchema,
} from '#schema/agent/summary/v1/section_diagrams_pb.ts';
import {
  type PracticeItem,
  PracticeItemSchema,
  PracticeItemType,
} from '#schema/agent/summary/v1/section_learning_pb.ts';
import type { FieldOption } from './formField.ts';
import type { AnyMessage } from './messageMembers.ts';

/** What a field needs to know about the messages that contain it. */
export interface FieldContext {
  names: SpeakerNameMap;
  /** Column titles of the table by column id. */
  columns?: Map<string, string>;
  practice?: { answer: 'choiceAnswer' | 'textAnswer'; multiple: boolean; options: FieldOption[] };
}

/** Returns the context for the fields of a message: within a table its columns, within a practice item its answers. */
export function contextWithin(
  type: DescMessage,
  message: AnyMessage,
  context: FieldContext,
): FieldContext {
  if (type.typeName === TableTemplateSchema.typeName) {
    const { columns } = message as unknown as TableTemplate;
    return {
      ...context,
      columns: new Map(columns.map(({ columnId, title }) => [columnId, title])),
    };
  }
  if (type.typeName !== PracticeItemSchema.typeName) return context;
  const { type: kind, options } = message as unknown as PracticeItem;
  const multiple = kind === PracticeItemType.MULTIPLE_CHOICE;
  const hasChoices = multiple || kind === PracticeItemType.SINGLE_CHOICE;
  return {
    ...context,
    practice: {
      answer: hasChoices ? 'choiceAnswer' : 'textAnswer',
      multiple,
      options: options.map(({ optionId, content }) => ({ value: optionId, name: content })),
    },
  };
}
