// The reports, and what their filters offer.
import type { InvoiceFilters, ReportRequest } from "@/records/reports";
import type { BreakOption } from "@/records/staff";
import { request } from "./request";

export const fetchReport = async <Reply>(path: string, body: ReportRequest) =>
  (await request<Reply | null | undefined>(path, "POST", body, { isLong: true })) ?? null;

const fetchList = async <Item>(path: string) => (await request<Item[] | null>(path)) ?? [];

export const fetchTags = () => fetchList<{ ID: number; NAME: string }>("tags");
export const fetchSalesPlatforms = () => fetchList<{ PLATFORM?: string | null }>("report/productsales/options");
export const fetchBreakOptions = () => fetchList<BreakOption>("team/break-option/company");
export const fetchInvoiceFilters = async () => (await request<InvoiceFilters | null>("report/invoicing/filters")) ?? {};
