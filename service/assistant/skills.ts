import { randomUUID } from 'node:crypto';
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import {
  CreateSkillRequestSchema,
  ListSkillLibraryResponseSchema,
  ListSkillsResponseSchema,
  SkillSchema,
  UpdateSkillRequestSchema,
  type Skill,
} from '#schema/vorlane/assistant/v1/skill_pb.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import type { Controller } from '../controller.ts';
import { read, reply, required } from '../core/messages.ts';
import { AlreadyExists, HttpError } from '../core/httpError.ts';
import { Collection } from '../core/collection.ts';

const library = [
  {
    libraryId: 'follow-up',
    name: 'follow-up',
    title: 'Follow-up message',
    description: 'A short message to everyone who took part.',
    instructions: 'Write what was decided, who does what and by when. Keep it under ten lines.',
    category: 'Meetings',
  },
  {
    libraryId: 'agenda',
    name: 'agenda',
    title: 'Next agenda',
    description: 'An agenda out of what is still open.',
    instructions: 'Collect the open questions, the most urgent first, and give each a time.',
    category: 'Meetings',
  },
  {
    libraryId: 'quotes',
    name: 'quotes',
    title: 'Quotes for a report',
    description: 'What people said, word for word.',
    instructions: 'List the strongest sentences with their speaker and where they were said.',
    category: 'Research',
  },
];

/** Instructions that the user calls by name. */
export const skills: Controller = ({ state }) => {
  const collection = new Collection(state, 'assistant_skill', SkillSchema);

  function expectFreeName(uid: number, name: string, id = '') {
    const isTaken = collection.of(uid).some((skill) => skill.name === name && skill.skillId !== id);
    if (isTaken) throw new AlreadyExists('SKILL_NAME_TAKEN', `There is a skill /${name} already`);
  }

  function put(
    uid: number,
    about: Pick<Skill, 'name' | 'title' | 'description' | 'instructions'>,
    kept: Partial<Skill> = {},
  ) {
    const { name, title, description, instructions } = about;
    const { skillId = randomUUID(), libraryId } = kept;
    expectFreeName(uid, name, skillId);
    const texts = { name, title, description, instructions };
    const skill = create(SkillSchema, { ...texts, skillId, libraryId, updatedAt: timestampNow() });
    return reply(SkillSchema, collection.put(uid, skillId, skill));
  }

  const list = ({ uid }: ApiRequest) =>
    reply(ListSkillsResponseSchema, { skills: collection.of(uid) });

  const add = (call: ApiRequest) =>
    put(call.uid, required(read(CreateSkillRequestSchema, call).skill, 'skill'));

  function change(call: ApiRequest) {
    const { skill } = read(UpdateSkillRequestSchema, call);
    return put(call.uid, required(skill, 'skill'), collection.get(call.uid, call.params.id!));
  }

  function remove({ uid, params }: ApiRequest) {
    collection.delete(uid, params.id!);
    return { body: {} };
  }

  function listLibrary({ uid }: ApiRequest) {
    const installed = new Set(collection.of(uid).map(({ libraryId }) => libraryId));
    return reply(ListSkillLibraryResponseSchema, {
      skills: library.map((skill) => ({ ...skill, installed: installed.has(skill.libraryId) })),
    });
  }

  function install({ uid, params }: ApiRequest) {
    const wanted = library.find(({ libraryId }) => libraryId === params.id);
    if (!wanted) throw new HttpError(404, 'SKILL_NOT_FOUND', 'The library has no such skill');
    const known = collection.of(uid).find(({ libraryId }) => libraryId === wanted.libraryId);
    return known ? reply(SkillSchema, known) : put(uid, wanted, wanted);
  }

  return {
    calls: [
      ['GET', '/assistant/skills', 'user', list],
      ['POST', '/assistant/skills', 'user', add],
      ['PUT', '/assistant/skills/{id}', 'user', change],
      ['DELETE', '/assistant/skills/{id}', 'user', remove],
      ['GET', '/assistant/skill-library', 'user', listLibrary],
      ['POST', '/assistant/skill-library/{id}:install', 'user', install],
    ],
  };
};
