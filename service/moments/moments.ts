import { timestampMs, timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import {
  MomentDetailMessageSchema,
  MomentMessageSchema,
  MomentSourceMessageSchema,
  MomentStatus,
  type MomentKnowledge,
} from '#schema/vorlane/moment/v1/moment_pb.ts';
import {
  AddMomentSourceRequestSchema,
  AddMomentSourceResponseSchema,
  CreateMomentRequestSchema,
  CreateMomentResponseSchema,
  DeleteMomentResponseSchema,
  ListMomentsRequestSchema,
  ListMomentsResponseSchema,
  UpdateMomentRequestSchema,
  UpdateMomentResponseSchema,
  type CreateMomentSource,
} from '#schema/vorlane/moment/v1/requests_pb.ts';
import type { Asked, Family } from '../ground/calls.ts';
import { read, reply } from '../ground/messages.ts';
import { offsetPage } from '../ground/pages.ts';
import { changeMoment } from './changeMoment.ts';
import { readMoment } from './detail.ts';

/** What the user recorded, wrote down or imported. */
export const moments: Family = (ground) => {
  const { state, shelves, objects } = ground;

  const newSource = (source: CreateMomentSource) =>
    create(MomentSourceMessageSchema, {
      ...source,
      $typeName: undefined,
      sourceId: BigInt(state.nextId('moment_source')),
      createdAt: timestampNow(),
    });

  /** The place in the knowledge base with the name of its folder. */
  const filed = (uid: number, knowledge?: MomentKnowledge) =>
    knowledge && {
      ...knowledge,
      folderName: shelves.folders.find(uid, knowledge.folderId)?.name ?? '',
    };

  function list(asked: Asked) {
    const wanted = read(ListMomentsRequestSchema, asked);
    const query = wanted.query.toLowerCase();
    const found = shelves.moments
      .of(asked.uid)
      .map((detail) => detail.moment!)
      .filter(
        ({ id, title, summary, type, status, knowledge }) =>
          (!wanted.type || type === wanted.type) &&
          (!wanted.status || status === wanted.status) &&
          (!wanted.folderId || knowledge?.folderId === wanted.folderId) &&
          (!wanted.tag || knowledge?.tags.includes(wanted.tag)) &&
          (!wanted.knowledgeOnly || knowledge) &&
          [title, summary, ...spokenIn(asked.uid, id)].join('\n').toLowerCase().includes(query),
      )
      .sort((one, other) => timestampMs(other.occurredAt!) - timestampMs(one.occurredAt!));
    const { page, pageInfo } = offsetPage(found, wanted.page);
    return reply(ListMomentsResponseSchema, { moments: page, pageInfo });
  }

  const spokenIn = (uid: number, id: bigint) =>
    shelves.transcripts.find(uid, id)?.segments.map(({ text }) => text) ?? [];

  function add(asked: Asked) {
    const { title, type, durationSec, occurredAt, knowledge, sources } = read(
      CreateMomentRequestSchema,
      asked,
    );
    const now = timestampNow();
    const moment = create(MomentMessageSchema, {
      id: BigInt(state.nextId('moment')),
      status: MomentStatus.UPLOADED,
      title,
      type,
      durationSec,
      knowledge: filed(asked.uid, knowledge),
      occurredAt: occurredAt ?? now,
      createdAt: now,
      updatedAt: now,
    });
    const detail = { moment, sources: sources.map(newSource) };
    shelves.moments.put(asked.uid, moment.id, create(MomentDetailMessageSchema, detail));
    return reply(CreateMomentResponseSchema, { moment });
  }

  function addSource(asked: Asked) {
    const { source } = read(AddMomentSourceRequestSchema, asked);
    const detail = shelves.moments.get(asked.uid, asked.params.id!);
    const added = newSource(source!);
    shelves.moments.put(asked.uid, asked.params.id!, {
      ...detail,
      sources: [...detail.sources, added],
    });
    return reply(AddMomentSourceResponseSchema, { source: added });
  }

  function change(asked: Asked) {
    const { title, knowledge } = read(UpdateMomentRequestSchema, asked);
    const changes = {
      ...(title !== undefined && { title }),
      ...(knowledge && { knowledge: filed(asked.uid, knowledge) }),
    };
    const moment = changeMoment(shelves, asked.uid, asked.params.id!, changes);
    return reply(UpdateMomentResponseSchema, { moment });
  }

  function remove({ uid, params }: Asked) {
    const { moment, sources } = shelves.moments.get(uid, params.id!);
    for (const { assetId } of sources) {
      const asset = shelves.assets.find(uid, assetId);
      if (asset) objects.delete(asset.uri);
      shelves.assets.delete(uid, assetId);
    }
    objects.deleteFolder(`${uid}/exports/${moment!.id}/`);
    const run = shelves.runs.find(uid, moment!.summaryRunId);
    if (run) shelves.documents.delete(uid, run.documentId);
    shelves.speakerMaps.delete(uid, moment!.summaryRunId);
    shelves.runs.delete(uid, moment!.summaryRunId);
    shelves.transcripts.delete(uid, moment!.id);
    shelves.moments.delete(uid, moment!.id);
    return reply(DeleteMomentResponseSchema);
  }

  return {
    calls: [
      ['GET', '/moments', 'user', list],
      ['POST', '/moments', 'user', add],
      ['GET', '/moments/{id}', 'user', (asked) => readMoment(ground, asked)],
      ['PATCH', '/moments/{id}', 'user', change],
      ['DELETE', '/moments/{id}', 'user', remove],
      ['POST', '/moments/{id}/sources', 'user', addSource],
    ],
  };
};
