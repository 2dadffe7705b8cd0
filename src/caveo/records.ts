import { recordsIn, textOf, textsIn, type Wire } from '#/api/records';
import type { ClientReport, ReportUpdate, SearchLogEntry } from './client';

/** Missing where there is none: an empty text cannot stand in a view by itself. */
const textIfAny = (value: unknown) => textOf(value) || undefined;

export const updateFrom = ({ id, createdAt, note }: Wire): ReportUpdate => ({
  id: String(id),
  createdAt: textOf(createdAt),
  note: textOf(note),
});

export const reportFrom = (report: Wire): ClientReport => ({
  id: String(report.id),
  flagType: textOf(report.flagType),
  category: textOf(report.category),
  categories: textsIn(report.categories),
  identifierType: textOf(report.identifierType),
  valueNormalized: textOf(report.valueNormalized),
  location: textIfAny(report.location),
  incidentDate: textIfAny(report.incidentDate),
  incidentTime: textIfAny(report.incidentTime),
  details: textIfAny(report.details),
  photoUrls: textsIn(report.photoUrls),
  updates: recordsIn(report.updates).map(updateFrom),
  createdAt: textOf(report.createdAt),
});

export const searchFrom = ({ type, valueNormalized, createdAt, outcome, reportCount }: Wire): SearchLogEntry => ({
  type: textOf(type),
  valueNormalized: textOf(valueNormalized),
  createdAt: textOf(createdAt),
  outcome: textOf(outcome),
  reportCount: Number(reportCount) || 0,
});
