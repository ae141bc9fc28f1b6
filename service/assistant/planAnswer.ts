import { randomUUID } from 'node:crypto';
import type { MessageInitShape } from '@bufbuild/protobuf';
import {
  type ProfileChatEventSchema,
  type ProfileChatRequest,
} from '#schema/vorlane/profile/v1/chat_stream_pb.ts';
import {
  ProfileChatExecutionMode,
  ProfileChatToolCallStatus,
} from '#schema/vorlane/profile/v1/chat_tool_pb.ts';
import type { ServiceContext } from '../controller.ts';
import { HttpError } from '../core/httpError.ts';
import { languageFor } from '../core/language.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { findProject } from '../projects/access.ts';
import { linkedMoments } from '../projects/momentLinks.ts';
import { readerOf } from '../projects/momentAccess.ts';
import { writeArtifact } from './artifacts.ts';
import { askedIn, isAboutFiles, momentsIn } from './askedIn.ts';
import { findAnswer, ownConversations } from './findAnswer.ts';
import { folderQuestion, workInFolder } from './folderTools.ts';
import { quoteMeetingSoFar } from './meetingSoFar.ts';
import { memoryOf, remember } from './memory.ts';
import type { QuestionContext } from './questionContext.ts';
import { orderIn } from './orderIn.ts';
import { propose, proposeTodo } from './propose.ts';
import { capitalized } from './parseTime.ts';
import { doSuggestedTask } from './suggestedTasks.ts';
import { assistantTexts, toldFailure } from './texts/assistantTexts.ts';

export type TurnEvent = MessageInitShape<typeof ProfileChatEventSchema>['event'];

const { STARTED, SUCCEEDED, FAILED } = ProfileChatToolCallStatus;

/** A tool at work, and done. */
export function toolCall(tool: string, server = 'vorlane', errorMessage = ''): TurnEvent[] {
  const call = { callId: randomUUID(), server, tool };
  const status = errorMessage ? FAILED : SUCCEEDED;
  return [
    { case: 'toolCall', value: { ...call, status: STARTED } },
    { case: 'toolCall', value: { ...call, status, errorMessage } },
  ];
}

/** The text as it is said, word by word. */
export const spoken = (text: string): TurnEvent[] =>
  text.split(/(?<= )/).map((word) => ({ case: 'delta', value: { text: word } }));

const examples = `- Remind me to call Agnes tomorrow at 10
- Make an appointment with the electrician tomorrow at 14:30
- Save as a note: the lathe needs two people
- Complete the to-do about the van, or delete it
- Every Monday at 8 collect what is still open
- Write a document about the tides
- Remember that I prefer short answers
- Send to the group: the lathe arrives on Friday`;

const helpAsked =
  /\bwhat can you do\b|^help\W*$|你可以帮我做|何をお願いできますか|무엇을 도와줄 수|qué puedes hacer|que peux-tu faire/i;
const documentAsked =
  /\b(?:write|draft|create|make)(?: me)?(?: an?| the| my)? ((?:\w+ )?(?:document|report|letter|summary|page|follow-up))\b(?: (?:about|on|for|to) ([^.:?!\n]+))?/i;
/** A sentence that begins so, and is no question. Looking back from the word only, it passes over many blanks at once. */
const memoryAsked =
  /remember(?<=(?:^|[.!?\n])\s*(?:please,? )?remember):? (?![^.!?\n]*[?？])(?:that )?(.+)/is;

/** Where to look: in a project's thread only at its own conversations, as soon as it has any. */
function conversationsAt(context: ServiceContext, { uid, projectId }: QuestionContext) {
  const project = findProject(context.state, uid, projectId);
  const linked = project ? linkedMoments(context, project) : [];
  if (linked.length === 0) return ownConversations(context.collections, uid);
  return linked.map(({ momentId: id }) => ({ id, reader: readerOf(context, uid, String(id)) }));
}

/** All that happens in answer to a question, in order; the last event has the whole answer. */
export async function planAnswer(
  context: ServiceContext,
  { uid, headers }: ApiRequest,
  request: ProfileChatRequest,
): Promise<TurnEvent[]> {
  const { state } = context;
  const { words: question } = askedIn(request);
  const momentIds = momentsIn(request.content);
  const { sessionId, projectId, timeZone } = request;
  const language = languageFor(headers['accept-language']);
  const place = { uid, projectId, timeZone: timeZone || 'UTC', language, sessionId };
  const texts = assistantTexts[language];
  const mayAct = request.executionMode !== ProfileChatExecutionMode.CHAT;

  const whole = (answer: string, events: TurnEvent[], rest = {}): TurnEvent[] => [
    ...events,
    ...spoken(answer),
    { case: 'completed', value: { answer, ...rest } },
  ];

  if (helpAsked.test(question)) return whole(`${texts.help}\n\n${examples}`, []);

  const task = await doSuggestedTask(context, question, place);
  if (task) {
    const { answer, document, todos = [], references } = task;
    if (!mayAct)
      return whole(document ? `${answer}\n\n${document.source}` : answer, [], { references });
    const proposals = todos.map(proposeTodo);
    const artifacts = document
      ? [writeArtifact(state, uid, { ...document, editor: 'agent' as const })]
      : [];
    const events: TurnEvent[] = [
      ...proposals.map((value) => ({ case: 'proposal' as const, value })),
      ...artifacts.map((value) => ({ case: 'artifact' as const, value })),
    ];
    return whole(answer, events, { proposals, artifacts, references });
  }

  const proposal = mayAct ? propose(context, question, place) : undefined;
  if (typeof proposal === 'string') return whole(proposal, []);
  if (proposal) {
    const events = [{ case: 'proposal' as const, value: proposal }];
    return whole(texts.proposed, events, { proposals: [proposal] });
  }

  const asked = folderQuestion(context, question, place);
  if (asked) {
    try {
      const told = await workInFolder(context, place, asked.work);
      return whole(told, toolCall(asked.tool, 'device'));
    } catch (failure) {
      if (!(failure instanceof HttpError)) throw failure;
      const calls = toolCall(asked.tool, 'device', failure.message);
      return whole(toldFailure(language, failure), calls);
    }
  }

  const fact = memoryAsked.exec(question)?.[1];
  if (mayAct && fact && memoryOf(state, uid).enabled) {
    remember(state, uid, capitalized(fact.trim()));
    return whole(texts.remembered, toolCall('save_memory', 'assistant'));
  }

  if (isAboutFiles(request.content)) {
    const quotes = await quoteMeetingSoFar(context, request, question, place);
    return whole(quotes ?? texts.noFiles, []);
  }

  const [, kind, subject = kind] = (mayAct && orderIn(question, documentAsked)) || [];
  const areNamed = momentIds.length > 0;
  const among = areNamed
    ? momentIds.map((id) => ({ id, reader: readerOf(context, uid, String(id)) }))
    : conversationsAt(context, place);
  const found = await findAnswer(context, subject ?? question, { among, areNamed, language });
  const { references } = found;
  const search = toolCall('search_moments');
  if (!subject) return whole(found.answer, search, { references });

  const title = capitalized(subject.slice(0, 80));
  const source = `# ${title}\n\n${found.answer.replaceAll(/ \[\d\]/g, '')}\n`;
  const artifact = writeArtifact(state, uid, { title, source, editor: 'agent' });
  const writing = toolCall('create_document', 'assistant');
  const events = [...search, ...writing, { case: 'artifact' as const, value: artifact }];
  return whole(texts.written(title), events, { references, artifacts: [artifact] });
}
