/*
 * Turns a chat message into one answer by trying the possible meanings in a fixed order, where the
 * first that fits returns. Help comes first, then suggested tasks, proposals, folder operations,
 * things to remember and attached files; whatever is left becomes a search in conversations, whose
 * result may be written to a document. In the CHAT execution mode this code makes no proposals and
 * stores no memories or documents, but it still answers from the folder and from conversations.
 */
import { randomUUID } from 'node:crypto';
import type { MessageInitShape } from '@bufbuild/protobuf';
import {
  type ProfileChatCompletionSchema,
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
import { timeZoneOf } from '../core/timeZones.ts';
import { findProject } from '../projects/access.ts';
import { ownerForReading } from '../projects/momentAccess.ts';
import { linkedMoments } from '../projects/momentLinks.ts';
import { writeArtifact } from './artifacts.ts';
import { findAnswer, ownConversations } from './findAnswer.ts';
import { folderQuestion, workInFolder } from './folderTools.ts';
import { quoteMeetingSoFar } from './meetingSoFar.ts';
import { memoryOf, remember } from './memory.ts';
import { capitalized } from './parseTime.ts';
import { propose, proposeTodo } from './propose.ts';
import type { QuestionContext } from './questionContext.ts';
import { splitQuestion, isAboutFiles, momentsIn } from './splitQuestion.ts';
import { doSuggestedTask } from './suggestedTasks.ts';
import { assistantTexts, describeFailure } from './texts/assistantTexts.ts';

/** The assistant's answer, with its tool calls and proposals. */
export type Answer = MessageInitShape<typeof ProfileChatCompletionSchema>;

/** Returns the record of a tool call by the assistant. With an error message, the call counts as failed. */
export const toolCall = (tool: string, server = 'vorlane', errorMessage = '') => ({
  callId: randomUUID(),
  server,
  tool,
  status: errorMessage ? ProfileChatToolCallStatus.FAILED : ProfileChatToolCallStatus.SUCCEEDED,
  errorMessage,
});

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
/**
 * Captures the kind of document, with at most one word before it, and the subject up to the end of
 * the sentence. "Write a short report about the tides." gives "short report" and "the tides".
 */
const documentAsked =
  /^(?:write|draft|create|make)(?: me)?(?: an?| the| my)? ((?:\w+ )?(?:document|report|letter|summary|page|follow-up))\b(?: (?:about|on|for|to) ([^.:?!\n]+))?/i;
/** Matches a message that begins with "remember" and is no question. */
const memoryAsked = /^remember:? (?![^.!?\n]*[?？])(?:that )?(.+)/is;

/**
 * Matches words before a request, such as "Hi, can you". To repeat a failed action, the client sends "The last action
 * didn't finish. Please run it again: …".
 */
const beforeRequest =
  /^(?:[^:]* run it again:)?(?:\s*(?:hi|hello|hey|ok|okay|please|(?:can|could|will|would) you)\b[,.!]?)*\s*/i;

/** Returns the conversations to search: those of the thread's project or, if there are none, the user's own. */
function conversationsAt(context: ServiceContext, { uid, projectId }: QuestionContext) {
  const project = findProject(context.state, uid, projectId);
  const linked = project ? linkedMoments(context, project) : [];
  // Also applies if the project has no linked conversations yet, so a question there still
  // searches the user's own.
  if (linked.length === 0) return ownConversations(context.collections, uid);
  return linked.map(({ momentId: id }) => ({
    id,
    ownerUid: ownerForReading(context, uid, String(id)),
  }));
}

/** Does or proposes what a question asks for, or searches for an answer. Returns what the assistant says. */
export async function planAnswer(
  context: ServiceContext,
  { uid, headers }: ApiRequest,
  request: ProfileChatRequest,
): Promise<Answer> {
  const { state } = context;
  const { words } = splitQuestion(request);
  // "Hi, can you write a report about the tides, please?" becomes "write a report about the
  // tides". `documentAsked` and `memoryAsked` match only at the beginning, so they depend on this.
  const question = words.replace(beforeRequest, '').replace(/,? please[.!?]?$/i, '');
  const momentIds = momentsIn(request.content);
  const { sessionId, projectId } = request;
  const timeZone = timeZoneOf(state, uid);
  const language = languageFor(headers['accept-language']);
  const place = { uid, projectId, timeZone, language, sessionId };
  const texts = assistantTexts[language];
  const mayAct = request.executionMode !== ProfileChatExecutionMode.CHAT;

  if (helpAsked.test(question)) return { answer: `${texts.help}\n\n${examples}` };

  // Gets the words as the user wrote them, not the shortened question.
  const task = await doSuggestedTask(context, words, place);
  if (task) {
    const { answer, document, todos = [], references } = task;
    // When the assistant may not act, the document's text goes into the answer instead of being
    // stored, and the to-dos are not proposed.
    if (!mayAct)
      return { answer: document ? `${answer}\n\n${document.source}` : answer, references };
    const artifacts = document ? [writeArtifact(state, uid, { ...document, editor: 'agent' })] : [];
    return { answer, references, artifacts, proposals: todos.map(proposeTodo) };
  }

  const proposal = mayAct ? propose(context, question, place) : undefined;
  // A string is already the complete answer. Anything else that `propose` returns is a proposal to
  // send along.
  if (typeof proposal === 'string') return { answer: proposal };
  if (proposal) return { answer: texts.proposed, proposals: [proposal] };

  const folderTask = folderQuestion(context, question, place);
  if (folderTask) {
    try {
      const answer = await workInFolder(context, place, folderTask.work);
      return { answer, toolCalls: [toolCall(folderTask.tool, 'device')] };
    } catch (failure) {
      // Only an HttpError, such as a missing file or a computer that isn't connected, becomes an
      // answer with a failed tool call. Other errors go on to the caller, so that a programming
      // error doesn't look like a normal reply.
      if (!(failure instanceof HttpError)) throw failure;
      const toolCalls = [toolCall(folderTask.tool, 'device', failure.message)];
      return { answer: describeFailure(language, failure), toolCalls };
    }
  }

  const fact = memoryAsked.exec(question)?.[1];
  // If the memory is switched off or the assistant may not act, the message isn't refused here but
  // goes on to the steps below.
  if (mayAct && fact && memoryOf(state, uid).enabled) {
    remember(state, uid, capitalized(fact.trim()));
    return { answer: texts.remembered, toolCalls: [toolCall('save_memory', 'assistant')] };
  }

  // Messages about attached files end here, even if no file is a readable transcript. The
  // conversations aren't searched for them.
  if (isAboutFiles(request.content))
    return {
      answer: (await quoteMeetingSoFar(context, request, question, place)) ?? texts.noFiles,
    };

  // Without a match, or if the assistant may not act, both names stay undefined. A request without
  // a subject uses the kind instead: "Write a letter" searches for "letter".
  const [, kind, subject = kind] = (mayAct && documentAsked.exec(question)) || [];
  const areNamed = momentIds.length > 0;
  // Conversations attached to this message replace the usual ones, so the search doesn't go beyond
  // them.
  const among = areNamed
    ? momentIds.map((id) => ({ id, ownerUid: ownerForReading(context, uid, String(id)) }))
    : conversationsAt(context, place);
  // For a document, only the subject is searched for, so that words like "write a report" don't
  // influence what is found.
  const found = await findAnswer(context, subject ?? question, { among, areNamed, language });
  const toolCalls = [toolCall('search_moments')];
  if (!subject) return { ...found, toolCalls };

  // Only the title is cut to 80 characters; the search above used the whole subject.
  const title = capitalized(subject.slice(0, 80));
  // Takes reference marks with one digit out of the text, so "High water is at noon [1]." loses "
  // [1]". The references themselves go back with the answer.
  const source = `# ${title}\n\n${found.answer.replaceAll(/ \[\d\]/g, '')}\n`;
  return {
    answer: texts.written(title),
    references: found.references,
    toolCalls: [...toolCalls, toolCall('create_document', 'assistant')],
    artifacts: [writeArtifact(state, uid, { title, source, editor: 'agent' })],
  };
}
