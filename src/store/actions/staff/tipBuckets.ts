import { request } from "@/backoffice/request";
import type { Cents } from "@/records/common";
import type { TipBucket } from "@/records/staff";
import { hasId, upsert } from "@/store/changeList";
import { type Thunk, updateSlice } from "@/store/reducer";
import { deleteTipBucket, setTipBucketAmount, updateTipBuckets } from "@/store/slices/management";
import { whileBound } from "@/store/whileBound";
import { ignore } from "@/values/ignore";
import { catchUp } from "../session/catchUp";
import { readLocation } from "../session/readLocation";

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

/** As `changeTipBucket`. It may be deleted all the same, here or elsewhere: then that is no failure. */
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
      if (auth.location !== location) return;
      dispatch(updateTipBuckets(upsert(management.tipBuckets, bucket).sort((a, b) => a.ID - b.ID)));
      await dispatch(readLocation()).catch(ignore);
      if (getState().management.tipBuckets.some(hasId(bucket.ID))) throw failure;
    }
  };
