import { request } from "@/backoffice/request";
import { refusalCode } from "@/backoffice/transport";
import type { Cents } from "@/records/common";
import type { TipBucket } from "@/records/staff";
import { upsert } from "@/store/changeList";
import { type Thunk, updateSlice } from "@/store/reducer";
import { deleteTipBucket, setTipBucketAmount, updateTipBuckets } from "@/store/slices/management";
import { whileBound } from "@/store/whileBound";
import { ignore } from "@/values/ignore";
import { catchUp } from "../session/catchUp";

/** The new bucket comes by its event. */
export const payInTips =
  (AMOUNT: Cents, EMPLOYEE_PIN: string, STORE_BANK_ID?: number): Thunk<Promise<unknown>> =>
  () => {
    const path = STORE_BANK_ID == null ? "operations/buckets" : "storebanks/tip";
    return request(path, "POST", { AMOUNT, EMPLOYEE_PIN, NOTES: "", STORE_BANK_ID });
  };

/** Shows at once; when it fails, what is stored shows again. */
export const changeTipBucket =
  (bucket: TipBucket, AMOUNT: Cents): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    dispatch(setTipBucketAmount(bucket.ID, AMOUNT));
    try {
      await whileBound(getState, request(`tips/bucket/update/${bucket.ID}`, "PATCH", { AMOUNT }));
    } catch (failure) {
      dispatch(setTipBucketAmount(bucket.ID, bucket.AMOUNT));
      dispatch(catchUp()).catch(ignore); // it may have been changed all the same, or by somebody else
      throw failure;
    }
  };

/** As `changeTipBucket`. */
export const removeTipBucket =
  (bucket: TipBucket): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const { location } = getState().auth;
    dispatch(updateSlice({ cash: { selected: null } }));
    dispatch(deleteTipBucket(bucket));
    try {
      await request(`operations/bucket/${bucket.ID}`, "DELETE");
    } catch (failure) {
      const { auth, management } = getState();
      if (refusalCode(failure) === "RECORD_NOT_FOUND" || auth.location !== location) return;
      dispatch(updateTipBuckets(upsert(management.tipBuckets, bucket).sort((a, b) => a.ID - b.ID)));
      dispatch(catchUp()).catch(ignore);
      throw failure;
    }
  };
