/*
 * Keeps each user's skills and offers ready-made ones from a library, in the language of the
 * request. Adding, changing and installing all end in `put`, which checks the name and then stores
 * the skill, while listing and removing go straight to the collection. An installed skill is a
 * copy that carries its `libraryId`, and this id ties it to its library entry from then on.
 */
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
import type { Controller } from '../controller.ts';
import { Collection } from '../core/collection.ts';
import { AlreadyExists, HttpError } from '../core/httpError.ts';
import { languageFor } from '../core/language.ts';
import { read, reply, required } from '../core/messages.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { skillLibrary } from './texts/skillLibrary.ts';

/**
 * The name doubles as the id, so `agenda` has the same id in every language and only its texts
 * follow `accept-language`.
 */
const libraryFor = ({ headers }: ApiRequest) =>
  Object.entries(skillLibrary[languageFor(headers['accept-language'])]).map(([name, texts]) => ({
    libraryId: name,
    name,
    ...texts,
  }));

/** Handles requests for skills, which are instructions that the user calls by name. */
export const skills: Controller = ({ state }) => {
  const collection = new Collection(state, 'assistant_skill', SkillSchema);

  function expectFreeName(uid: number, name: string, id = '') {
    // The skill with this id is left out, or saving a skill without renaming it would collide with
    // itself.
    const isTaken = collection.of(uid).some((skill) => skill.name === name && skill.skillId !== id);
    if (isTaken) throw new AlreadyExists('SKILL_NAME_TAKEN', `You already have a skill /${name}`);
  }

  // Stores a new or changed skill. `kept` supplies what the request cannot set: a change passes
  // the stored skill, which keeps its id and origin, and a new skill passes nothing and gets a
  // random id.
  function put(
    uid: number,
    fields: Pick<Skill, 'name' | 'title' | 'description' | 'instructions'>,
    kept: Partial<Skill> = {},
  ) {
    const { name, title, description, instructions } = fields;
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
    // The request replaces all four texts. None of them falls back to its stored value.
    return put(call.uid, required(skill, 'skill'), collection.get(call.uid, call.params.id!));
  }

  function remove({ uid, params }: ApiRequest) {
    collection.delete(uid, params.id!);
    return { body: {} };
  }

  function listLibrary(call: ApiRequest) {
    // Goes by `libraryId` and not by name, so a renamed skill still counts as installed.
    const installed = new Set(collection.of(call.uid).map(({ libraryId }) => libraryId));
    return reply(ListSkillLibraryResponseSchema, {
      skills: libraryFor(call).map((skill) => ({
        ...skill,
        installed: installed.has(skill.libraryId),
      })),
    });
  }

  function install(call: ApiRequest) {
    const { uid, params } = call;
    const librarySkill = libraryFor(call).find(({ libraryId }) => libraryId === params.id);
    if (!librarySkill) throw new HttpError(404, 'SKILL_NOT_FOUND', 'The library has no such skill');
    const ownSkill = collection
      .of(uid)
      .find(({ libraryId }) => libraryId === librarySkill.libraryId);
    // A second install returns the existing copy with the user's changes. On the first, the
    // library skill also serves as `kept`: it has a `libraryId` but no `skillId`, so the copy gets
    // a new id.
    return ownSkill ? reply(SkillSchema, ownSkill) : put(uid, librarySkill, librarySkill);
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
