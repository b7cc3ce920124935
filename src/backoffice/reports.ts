// The reports, and what their filters offer.
import type { InvoiceFilters, ReportRequest } from "@/records/reports";
import type { BreakOption } from "@/records/staff";
import { listOf } from "./fillGaps";
import { request } from "./request";

export const fetchReport = async <Reply>(path: string, body: ReportRequest) =>
  (await request<Reply | null | undefined>(path, "POST", body, { isLong: true })) ?? null;

export const fetchTags = () => listOf(request<{ ID: number; NAME: string }[]>("tags"));
export const fetchSalesPlatforms = () => listOf(request<{ PLATFORM?: string | null }[]>("report/productsales/options"));
export const fetchBreakOptions = () => listOf(request<BreakOption[]>("team/break-option/company"));
export const fetchInvoiceFilters = async () => (await request<InvoiceFilters | null>("report/invoicing/filters")) ?? {};
